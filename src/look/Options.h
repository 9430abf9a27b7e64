#pragma once
// The command line of vortiglade-look.

#include "engine/Math.h"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace Look {

struct Options
{
    std::vector<std::string> subjects;
    std::filesystem::path output = "look.png";
    std::filesystem::path content = "content";

    // Each subject is drawn once for each combination of these.
    std::vector<std::string> languages = {"en"};
    std::vector<float> shapes = {0};          // the ratio of width to height; 0: the ratio that suits the subject
    std::vector<std::string> profiles = {""}; // empty: all features but multisampling and shadows
    std::vector<std::string> clips = {""};
    std::vector<float> turns = {25}; // degrees by which the subject is turned
    std::vector<float> times;        // seconds; if empty, times that suit the subject

    int width = 450; // of one picture, in pixels
    int columns = 0; // the columns of the sheet; 0: as many as make it about square
    bool bare = false;
    std::vector<std::string> shown;
    std::vector<std::string> hidden;

    float pitch = 20;
    float zoom = 1;
    int team = 0;
    std::string figure = "thornguard"; // the unit on which an effect plays; or "none"
    bool rig = false; // whether the battle's camera shows the effect, so that the effect can move the camera
    std::optional<glm::vec3> eye;
    std::optional<glm::vec3> focus;

    // Reads the arguments. The result is the program's exit code if there is nothing left to do.
    std::optional<int> Read(int count, char** words);
};

} // namespace Look
