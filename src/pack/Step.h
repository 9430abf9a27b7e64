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

// A fault of the content. Any other exception of a step is reported for its file, without a line.
struct Mistake : std::runtime_error
{
    // The file is given below content/; none means the one that is being baked.
    Mistake(int line, const std::string& text, std::string file = {})
        : std::runtime_error(text), file(std::move(file)), line(line)
    {
    }

    std::string file;
    int line; // from 1; 0 if there is none to name
};

struct SpriteOptions
{
    std::string atlas;             // empty: the main one of its bundle
    float pixelsPerUnit = 3;       // of the canvas
    std::array<float, 4> border{}; // of a nine-slice, in units: left, top, right, bottom
    float bleed = 0;               // units on every side that lie outside of the rectangle which shows it
};

struct Baked
{
    std::string id; // in lower case, with its ending
    std::string bytes;
    bool isSprite = false; // then the bytes are a PNG that waits for its place in an atlas
    SpriteOptions sprite;
};

class Job
{
public:
    Job(std::filesystem::path contentFolder, std::string file, std::string id, std::string bytes);

    const std::string& File() const { return file; } // below content/: "ui_bundle/Skin/Panel.svg"
    const std::string& Id() const { return id; }     // in lower case, without endings: "ui_bundle/skin/panel"
    std::string Name() const;                        // the id's last segment
    const std::string& Bytes() const { return bytes; }

    // Another file, by its path below content/. Throws Mistake if it is missing.
    std::string Read(const std::string& otherFile);

    // The paths of all files below a folder of content/, for Read. That they exist is no input of the job.
    std::vector<std::string> FilesIn(const std::string& folder) const;

    // The id names the bundle, which may be any; one that names none is a built-in resource's. Its ending chooses the
    // loader (assets/AssetKind.h).
    void Add(std::string_view assetId, std::string assetBytes);

    // Becomes the asset ID.sprite. The picture's alpha is not premultiplied.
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
    std::string_view ending; // ".model"; the longest one that fits a file counts
    void (*bake)(Job& job);

    // The step's version: beginnings of paths below src/ whose files decide what it makes, such as "baker/". Those of
    // baker/, synth/ and pack/ can be named. Without any, the results aren't cached, which suits quick steps.
    std::vector<std::string_view> code;
};

std::span<const Step> Steps();

} // namespace Pack
