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
    std::vector<float> shapes = {0};          // width to height; 0: what suits the subject
    std::vector<std::string> profiles = {""}; // empty: all features, without multisampling and shadows
    std::vector<std::string> clips = {""};
    std::vector<float> turns = {25}; // degrees
    std::vector<float> times;        // seconds; none: those that suit the subject

    int width = 450; // of one picture, in pixels
    int columns = 0; // 0: as many as make the sheet about as wide as high
    bool bare = false;
    std::vector<std::string> shown;
    std::vector<std::string> hidden;

    float pitch = 20;
    float zoom = 1;
    int team = 0;
    std::string figure = "thornguard"; // on which an effect plays; "none" for a bare place
    bool rig = false;                  // an effect is seen by the battle's camera, which its tracks can move
    std::optional<glm::vec3> eye;
    std::optional<glm::vec3> focus;

    // The program's exit code if it has nothing left to do.
    std::optional<int> Read(int count, char** words);
};

} // namespace Look
