#pragma once
// A step turns each file of content/ with a certain ending into assets. To add one, write its function in pack/steps/
// and give it a row in pack/Steps.cpp:
//
//     void BakeModel(Job& job)
//     {
//         const std::string shapes = job.Read("models/shapes.txt");
//         job.Add("characters_bundle/" + job.Name() + ".glb", Bake(job.Bytes(), shapes));
//     }
//
// Files are baked on several threads at once, and only when the file, what it has read or the step's code has changed.
// So a step takes its input from its job alone, and gives the same bytes each time.

#include <array>
#include <filesystem>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Pack {

// A mistake in the content. If a step throws any other exception, it is reported for the step's file, without a line.
struct Mistake : std::runtime_error
{
    // The file's path is relative to content/. If it is empty, the mistake is in the file that is being baked.
    Mistake(int line, const std::string& text, std::string file = {})
        : std::runtime_error(text), file(std::move(file)), line(line)
    {
    }

    std::string file;
    int line; // from 1; 0 if no line can be named
};

struct SpriteOptions
{
    std::string atlas;             // the sprite's atlas; empty: the main atlas of its bundle
    float pixelsPerUnit = 3;       // how many pixels make a unit of the canvas
    std::array<float, 4> border{}; // the borders of a nine-slice, in units: left, top, right, bottom
    float bleed = 0;               // how many units the picture reaches beyond its rectangle on every side
};

struct Baked
{
    std::string id; // in lower case, with its ending
    std::string bytes;
    bool isSprite = false; // whether the bytes are a PNG that is still to be put into an atlas
    SpriteOptions sprite;
};

class Job
{
public:
    Job(std::filesystem::path contentFolder, std::string file, std::string id, std::string bytes);

    const std::string& File() const { return file; } // the path below content/: "ui_bundle/Skin/Panel.svg"
    const std::string& Id() const { return id; }     // the path in lower case, without endings: "ui_bundle/skin/panel"
    std::string Name() const;                        // the id's last segment
    const std::string& Bytes() const { return bytes; }

    // Reads another file by its path below content/. Throws Mistake if it is missing.
    std::string Read(const std::string& otherFile);

    // The paths of all files in a folder of content/, as Read takes them. A new file there doesn't run this job again.
    std::vector<std::string> FilesIn(const std::string& folder) const;

    // Adds an asset. An id such as "fx_bundle/leaf.glb" puts it into that bundle, one without a bundle's name into
    // the built-in resources. The id's ending chooses the loader (assets/AssetLoader.h).
    void Add(std::string_view assetId, std::string assetBytes);

    // Adds the sprite ID.sprite. The picture's alpha must not be premultiplied.
    void AddSprite(std::string_view idWithoutEnding, std::string png, SpriteOptions options = {});

    const std::vector<std::string>& FilesRead() const { return filesRead; }
    std::vector<Baked> TakeResults() { return std::move(results); }

private:
    std::filesystem::path contentFolder;
    std::string file;
    std::string id;
    std::string bytes;
    std::vector<std::string> filesRead;
    std::vector<Baked> results;
};

struct Step
{
    std::string_view ending; // such as ".model"; if several endings fit a file, the longest is used
    void (*bake)(Job& job);

    // The code that decides what the step makes, as beginnings of paths below src/, such as "baker/". When such a file
    // changes, the step's files are baked again. Only baker/, synth/ and pack/ can be named. If it is empty, results
    // aren't cached, which suits quick steps.
    std::vector<std::string_view> code;
};

std::span<const Step> Steps();

} // namespace Pack
