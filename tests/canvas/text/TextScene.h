#pragma once
// A canvas with the game's fonts, and keys to type with.

#include "../CanvasScene.h"
#include "assets/AssetLibrary.h"
#include "canvas/text/Label.h"
#include "engine/scene/Codecs.h"
#include "support/InputEvents.h"
#include "json/Json.h"

struct TextScene : CanvasScene, InputEvents::Typist<TextScene>
{
    Engine::AssetLibrary assets;

    // Makes a label of size 10, written from the top left, unless the fields say otherwise.
    Engine::Label& Write(std::string text, glm::vec2 size = {180, 100},
                         const Json::Value& fields = boost::json::object())
    {
        auto& label = Box(root, size).Object().Add<Engine::Label>();
        const Json::Value usual = {
            {"font", "fonts/nunito-bold.ttf"}, {"fontSize", 10}, {"align", "LEFT"}, {"valign", "TOP"}};
        for (const Json::Value& each : {usual, fields})
            Json::ReadInto(each, &label, Json::TypeOf<Engine::Label>());
        label.SetText(std::move(text));
        return label;
    }
};
