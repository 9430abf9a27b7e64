// Draws anything from the bundles into a picture file; look/Options.cpp says how it is called.

#include "assets/AssetId.h"
#include "assets/AssetLibrary.h"
#include "assets/AssetLoader.h"
#include "graphics/Graphics.h"
#include "graphics/driver/HeadlessContext.h"
#include "look/SampleContent.h"
#include "look/Stage.h"

namespace {

using namespace Engine;
using namespace Look;

constexpr int GAP = 6; // pixels between the pictures

// Joins what the library lists for itself with what it lists for each file in the bundle folder.
// Sorting makes the order of the pictures independent of the order in which the directory is read.
std::vector<std::string> AllIds(AssetLibrary& library)
{
    std::vector<std::string> ids = library.List("");
    for (const auto& file : std::filesystem::directory_iterator(library.Folder() / AssetLibrary::BUNDLE_FOLDER))
        std::ranges::move(library.List(file.path().filename().string()), std::back_inserter(ids));
    std::ranges::sort(ids);
    return ids;
}

// The ids that end in this name. If they are of several kinds, returns only those of the kind that comes first in the
// list below, so that a model is drawn rather than its portrait.
std::vector<std::string> Matching(const std::vector<std::string>& ids, const std::string& name)
{
    const std::string end = NormalId(name);
    for (const std::string_view ending : {".prefab", ".scene", ".glb", ".sprite", ".png"}) {
        std::vector<std::string> found;
        // A name may leave the ending out, but only if WithoutEndings takes off exactly this one.
        // "Cards/CharacterCard" thus finds an id that ends in that name and ".prefab", as 7
        // characters are gone; an id that loses more must be named with its endings.
        for (const std::string& id : ids)
            if (id.ends_with(ending) &&
                (EndsWithSegments(id, end) ||
                 (id.size() - WithoutEndings(id).size() == ending.size() && EndsWithSegments(WithoutEndings(id), end))))
                found.push_back(id);
        if (!found.empty())
            return found;
    }
    std::vector<std::string_view> known;
    std::ranges::transform(ids, std::back_inserter(known), NameOfId);
    throw Json::UnknownName("asset", name, known);
}

// Appends the pictures with the language changing slowest and the time fastest, so two languages
// with three times give six pictures. Each combination gets a new Stage, as a Stage can only go
// forward in time. Pictures taken before an exception stay in the list.
void Draw(const std::string& id, const Options& options, SampleContent& content, std::vector<Picture>& pictures)
{
    for (const std::string& language : options.languages) {
        content.SetLanguage(language);
        for (const float shape : options.shapes)
            for (const std::string& clip : options.clips)
                for (const float turn : options.turns)
                    for (const std::string& profile : options.profiles) {
                        Stage stage(id, options, {shape, clip, turn, profile});
                        for (const float time : stage.Moments())
                            pictures.push_back(stage.PictureAt(time));
                    }
    }
}

// Needs at least one picture. All columns are as wide as the tallest picture, which is enough
// because each Stage uses the same width from the options.
Picture Sheet(const std::vector<Picture>& pictures, int columns)
{
    const int count = static_cast<int>(pictures.size());
    const Picture& tallest = std::ranges::max(pictures, {}, &Picture::height);
    // Six pictures of 450 by 975 give the root of 19.5, about 4.4, so 5 columns.
    if (columns <= 0)
        columns = static_cast<int>(std::ceil(std::sqrt(1.5 * count * tallest.height / tallest.width)));
    columns = std::min(columns, count);

    // Holds one entry more than there are rows. Rows 100 and 80 high give 0, 106 and 192, and the
    // sheet is 186 high without the last gap.
    std::vector<int> rowTops = {0};
    for (int first = 0; first < count; first += columns) {
        const auto row = std::span(pictures).subspan(first, std::min(columns, count - first));
        rowTops.push_back(rowTops.back() + std::ranges::max_element(row, {}, &Picture::height)->height + GAP);
    }
    Picture sheet(columns * (tallest.width + GAP) - GAP, rowTops.back() - GAP, {10, 28, 38, 255});
    for (int i = 0; i < count; ++i)
        sheet.Paste(pictures[i], i % columns * (tallest.width + GAP), rowTops[i / columns]);
    return sheet;
}

bool Run(const Options& options)
{
    const HeadlessContext context;
    Graphics::skipsFrames = true;
    AssetLibrary library;
    SampleContent content(options.content);
    const std::vector<std::string> ids = AllIds(library);

    bool isComplete = true;
    std::vector<Picture> pictures;
    for (const std::string& name : options.subjects)
        for (const std::string& id : Matching(ids, name)) {
            // An id that can't be drawn costs only its own pictures. A name without a match throws
            // outside this block and ends the run before a sheet is saved.
            try {
                Draw(id, options, content, pictures);
                fmt::print("{}\n", id);
            } catch (const std::runtime_error& error) {
                fmt::print(stderr, "{}: {}\n", id, error.what());
                isComplete = false;
            }
        }
    // The order matters: Sheet can't take an empty list, and the sheet is saved even if some ids
    // failed, though the result is then false.
    return !pictures.empty() && Sheet(pictures, options.columns).SavePng(options.output) && isComplete;
}

} // namespace

int main(int count, char** arguments)
{
    Options options;
    if (const std::optional<int> code = options.Read(count, arguments))
        return *code;

    try {
        return Run(options) ? 0 : 1;
    } catch (const std::exception& error) {
        fmt::print(stderr, "vortiglade-look: {}\n", error.what());
        return 1;
    }
}
