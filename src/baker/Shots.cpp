/*
 * Turns the statements of a pictures file into Shots. ReadShots collects one block for each
 * `picture`, which begins with a copy of the common statements, and expands each block by itself,
 * so that a `let` in one picture doesn't reach the next. The expanded statements go through
 * ReadSetting, and those it refuses become the recipe of the scene.
 */
#include "baker/Shots.h"

#include <algorithm>

namespace Baker {
namespace {

constexpr int LONGEST_PICTURE_SIDE = 2048;

// Reads a setting of the picture. False if the statement belongs to the scene instead.
bool ReadSetting(Statement& statement, Shot& shot)
{
    const std::string& word = statement.Word(0);
    if (word == "camera") {
        const std::vector<float> focus = statement.TakeNumbers("at", {0, 0, 0});
        shot.focus = {focus[0], focus[1], focus[2]};
        shot.span = statement.TakeNumber("span", 0);
        shot.yaw = statement.Number(1);
        shot.pitch = statement.Number(2);
        statement.ExpectEnd(3);
    } else if (word == "backdrop") {
        // TakeFlag comes first because it removes the word: the colours are then words 1 and 2,
        // wherever `sky` stood.
        const bool isSky = statement.TakeFlag("sky");
        shot.backdrop = {statement.ToColour(statement.Word(1)), statement.ToColour(statement.Word(2)), isSky};
        statement.ExpectEnd(3);
    } else if (word == "edge") {
        shot.edgeColour = statement.ToColour(statement.Word(1));
        shot.edgeWidth = statement.Number(2);
        statement.ExpectEnd(3);
    } else if (word == "sprite") {
        // The fallbacks are the values so far, so a picture's own `sprite 128 128` keeps the
        // outline of a common `sprite 64 64 outline=2`. A second `camera`, by contrast, resets the
        // focus and span that it leaves out.
        shot.outline = statement.TakeNumber("outline", shot.outline);
        shot.pixelsPerUnit = statement.TakeNumber("density", shot.pixelsPerUnit);
        shot.atlas = statement.TakeText("atlas", shot.atlas);
        shot.size = {statement.Number(1), statement.Number(2)};
        statement.ExpectEnd(3);
    } else {
        return false;
    }
    return true;
}

} // namespace

std::vector<Shot> ReadShots(const Sources::File& file, const Sources& sources)
{
    // Statements before the first picture apply to all pictures.
    Script common;
    std::vector<std::pair<Statement, Script>> blocks;
    for (const Statement& statement : Split(file)) {
        if (statement.Word(0) == "picture")
            blocks.emplace_back(statement, common);
        else
            (blocks.empty() ? common : blocks.back().second).push_back(statement);
    }

    std::vector<Shot> shots;
    for (auto& [heading, script] : blocks) {
        heading.ExpectEnd(2);
        Shot& shot = shots.emplace_back(Shot{heading.Word(1)});
        Script scene;
        for (Statement& statement : Expand(script, sources))
            if (!ReadSetting(statement, shot))
                scene.push_back(std::move(statement));
        // The size is 0 until a `sprite` sets it, so a picture without one fails here too, at the
        // place of its heading.
        if (std::min(shot.size.x, shot.size.y) < 1 || std::max(shot.size.x, shot.size.y) > LONGEST_PICTURE_SIDE)
            heading.Fail("`sprite` must give the picture a width and a height of at most 2048");
        shot.scene = ReadRecipe(scene, sources);
    }
    return shots;
}

} // namespace Baker
