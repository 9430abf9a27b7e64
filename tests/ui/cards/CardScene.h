/*
 * Registers itself as the provider of the tables, so that card code finds them through the service
 * locator while the scene lives. A test puts in changed tables with EditTables or AddCard, then
 * loads a prefab with Load and reads its labels with TextOf.
 */
#pragma once
// The UI root with the game's own tables and sprites, and nobody signed in. Labels show the keys of their texts.

#include "../framework/windows/WindowScene.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "foundation/ServiceLocator.h"
#include "support/Folders.h"
#include "ui/cards/CardRules.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"

struct CardScene : WindowScene, Tzor::Trevane::Services::IGamedataProvider
{
    using GamedataWrapper = Tzor::Client::Gamedata::GamedataWrapper;
    using Services = Tzor::Trevane::Services::ServiceLocator;

    std::shared_ptr<const GamedataWrapper> tables =
        Tzor::Client::Gamedata::LoadGamedata(Tzor::Client::Gamedata::LoadContent(SourcePath("content")).gamedata);

    CardScene()
    {
        Services::Register<IGamedataProvider>(*this);
        world.Create("Sprites").Add<KrelSpriteManager>();
    }
    ~CardScene() override { Services::Unregister<IGamedataProvider>(*this); }

    std::shared_ptr<const GamedataWrapper> Gamedata() const override { return tables; }
    bool Initialized() const override { return true; }

    // The tables are shared as const, so the change is made on a copy, which then replaces them.
    // Whoever still holds the old pointer keeps the old rows.
    void EditTables(const std::function<void(GamedataWrapper&)>& change)
    {
        GamedataWrapper edited = *tables;
        change(edited);
        tables = Tzor::Client::Gamedata::MakeGamedata(std::move(edited));
    }

    // Adds the card "card_test", and units by their ids and stats.
    Krel::UI::CardModelPtr AddCard(Krel::UI::CardModel card, const std::map<std::string, std::string>& units = {})
    {
        card.id = "card_test";
        EditTables([&](GamedataWrapper& data) {
            // Takes out the card of an earlier call, so that a loop can add one card after another
            // under the same id.
            std::erase_if(data.cards.items, [&](const auto& row) { return row.id == card.id; });
            data.cards.items.push_back(card);
            for (const auto& [id, stats] : units) {
                auto& unit = data.units.items.emplace_back();
                unit.id = id;
                // The stats are the inside of a JSON object: "hhp": 7 for the unit egg becomes
                // {"id": "egg", "hhp": 7}.
                unit.statsJSON = fmt::format(R"({{"id": "{}", {}}})", id, stats);
            }
        });
        // Has to come after the edit, which replaces the tables that held any earlier model.
        return Krel::UI::CardRules::Find(card.id);
    }

    template <class T> T& Load(std::string_view path)
    {
        Windows::Instance();
        T* loaded = UIPrefabsManager::Load<T>(path, Windows::GetLayer(UILayer::SCREEN));
        // Throwing ends the test with the path in its message; returning a reference to nothing
        // would crash it instead.
        if (!loaded)
            throw std::runtime_error(fmt::format("there is no {}", path));
        return *loaded;
    }

    static std::string TextOf(const Engine::SceneObject& top, std::string_view name)
    {
        return Named(top, name).Get<Engine::Label>()->Text();
    }
};
