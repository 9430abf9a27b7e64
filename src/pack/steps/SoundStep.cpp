/*
 * Renders sound recipes to Ogg clips, wraps the clips of a recipe in an audio event if it has
 * event settings, and lists the events in a bank if the job's name asks for one. BakeSounds reads
 * the shared pieces and then the job's file into one book, which BakeBook walks.
 */
#include "pack/steps/SoundStep.h"

#include "engine/scene/Template.h"
#include "synth/Render.h"

#include <boost/json.hpp>

namespace Pack {

namespace {

constexpr char SHARED_SOUND_PIECES[] = "pieces/common.sounds";
constexpr std::string_view BANK_MARK = "audiobank_";

std::string TemplateWith(std::string_view name, boost::json::object component)
{
    return Json::ToText({{"name", name}, {"components", boost::json::array{std::move(component)}}});
}

Json::Value EventSetting(const std::string& word)
{
    if (word == "true" || word == "false")
        return word == "true";
    char* end = nullptr;
    const double number = std::strtod(word.c_str(), &end);
    // "0.5" is read to its end and becomes a number; "2d" stops at the d and stays text.
    return *end ? Json::Value(word) : Json::Value(number);
}

std::string DescribeEvent(const Synth::Recipe& recipe, boost::json::array clips)
{
    boost::json::object event{{"type_name", "AudioEvent"}, {"clips", std::move(clips)}, {"loop", recipe.loop > 0}};
    // The recipe's settings come last, so they can replace the values set above.
    for (const auto& [key, value] : recipe.event)
        event[key] = EventSetting(value);
    std::string description = TemplateWith("AudioEvent_" + recipe.name, std::move(event));
    try {
        // The template is built just to check the description and then dropped, so a bad setting
        // is reported at the recipe's line.
        Engine::Template(Json::ParseText(description));
    } catch (const Engine::TemplateError& error) {
        throw Mistake(recipe.line, error.problem);
    }
    return description;
}

void BakeBook(Job& job, const Synth::RecipeBook& book)
{
    const std::string folder = job.Id().substr(0, job.Id().size() - job.Name().size());
    const auto readScore = [&](const std::string& name) {
        return job.Read((std::filesystem::path(job.File()).parent_path() / name).generic_string());
    };
    // "audiobank_ui" gives "ui_". For other jobs this is empty, and then the test of the names
    // below accepts each one.
    const std::string bank = job.Name().starts_with(BANK_MARK) ? job.Name().substr(BANK_MARK.size()) + '_' : "";

    boost::json::array entries;
    for (const Synth::Recipe& recipe : book.sounds) {
        if (!recipe.name.starts_with(bank) || (!bank.empty() && recipe.event.empty()))
            throw Mistake(recipe.line, "a sound of this bank needs a category, and a name that begins with " + bank);

        boost::json::array clips;
        for (int variant = 0; variant < recipe.variants; ++variant) {
            // Three variants of "hit" become hit.ogg, hit-2.ogg and hit-3.ogg.
            const std::string id = folder + recipe.name + (variant > 0 ? fmt::format("-{}", variant + 1) : "") + ".ogg";
            job.Add(id, Synth::EncodeOgg(Synth::Render(book, recipe, variant, readScore)));
            clips.emplace_back(id);
        }
        if (recipe.event.empty())
            continue;
        const std::string event = folder + "audioevent_" + recipe.name + ".prefab";
        job.Add(event, DescribeEvent(recipe, std::move(clips)));
        // Inside the bank the prefix is dropped: "ui_click" is listed as "click".
        entries.push_back({{"id", recipe.name.substr(bank.size())}, {"event", event}});
    }
    if (!bank.empty())
        job.Add(job.Id() + ".prefab", TemplateWith(job.Name(), {{"type_name", "AudioBank"}, {"entries", entries}}));
}

} // namespace

void BakeSounds(Job& job)
{
    Synth::RecipeBook book;
    std::string file = SHARED_SOUND_PIECES;
    try {
        book.Read(job.Read(file));
        // The file's name changes before the second read, so an error names the file it came from.
        // If the job is the shared file itself, it isn't read twice.
        if (std::exchange(file, job.File()) != job.File())
            book.Read(job.Bytes());
        BakeBook(job, book);
    } catch (const Synth::RecipeError& error) {
        throw Mistake(error.line, error.what(), file);
    }
}

} // namespace Pack
