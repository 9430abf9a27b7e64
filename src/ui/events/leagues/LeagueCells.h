#pragma once
// One step of the ladder: a league with the cards that it unlocks, or a tier of the season with its reward. The
// template sets all fields.

#include "animation/ClipPlayer.h"
#include "model/gamedata/Leagues.h"
#include "ui/cards/views/UICharacterCardController.h"
#include "ui/framework/lists/ScrollViewCell.h"
#include "ui/store/chests/ChestTooltips.h"

namespace Krel::UI {

struct LeagueConfig
{
    Tzor::Client::Gamedata::PvpLeagueData league; // for a tier, this is the last league
    std::optional<Tzor::Client::Gamedata::SeasonTiersData> tier{};
    std::vector<std::string> unlocks{}; // the ids of the cards that the league unlocks
};

class ArenaListCellController : public Tzor::Trevane::UI::ScrollViewCell
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/ArenaListCell";
    static constexpr char UNLOCK_PATH[] = "Krel/2.0_MainHub/ArenaUnlocksCell";
    static constexpr char ICONS_DIR[] = "Krel/2.0_MainHub/Leagues/";

    static float GetHeight(const LeagueConfig& step, const std::string& playerTierId); // in canvas units

    void Init(const LeagueConfig& step, int playerLeague, const std::string& playerTierId);
    void OnClickInfo();

    template <class F> static void Fields(F& f)
    {
        using This = ArenaListCellController;
        f("leagueIconContainer", &This::leagueIconContainer);
        f("leagueName", &This::leagueName);
        f("leagueNumber", &This::leagueNumber);
        f("trophies", &This::trophies);
        f("unlocks", &This::unlocks);
        f("unlocksGroup", &This::unlocksGroup);
        f("info", &This::infoButtonGroup);
        f("seasonTierGroup", &This::seasonTierGroup);
        f("seasonReward", &This::seasonRewardToaster);
        f("seasonReset", &This::seasonReset);
        f.Method("OnClickInfo", &This::OnClickInfo);
    }

private:
    void CreateCardUnlocks(int playerLeague);
    void SetTierReward(bool isPlayersTier);
    const char* GetStateClip(int playerLeague, const std::string& playerTierId) const;

    Engine::Handle<Engine::SceneObject> leagueIconContainer;
    Engine::Handle<Engine::Label> leagueName;
    Engine::Handle<Engine::Label> leagueNumber;
    Engine::Handle<Engine::Label> trophies;
    Engine::Handle<Engine::SceneObject> unlocks;
    Engine::Handle<Engine::SceneObject> unlocksGroup;
    Engine::Handle<Engine::SceneObject> infoButtonGroup;
    Engine::Handle<Engine::SceneObject> seasonTierGroup;
    Engine::Handle<ChestInfoButtonController> seasonRewardToaster;
    Engine::Handle<Engine::Label> seasonReset;

    LeagueConfig config;
};

// Shows the player's league or tier and their trophies, and keeps them up to date. Either label may be null.
class PlayerLeagueInfoController : public Engine::Component
{
public:
    template <class F> static void Fields(F& f)
    {
        f("leagueText", &PlayerLeagueInfoController::leagueText);
        f("trophiesText", &PlayerLeagueInfoController::trophiesText);
    }

private:
    void OnCreate() override;
    void OnEnable() override;
    void Refresh();

    Engine::Handle<Engine::Label> leagueText;
    Engine::Handle<Engine::Label> trophiesText;
};

} // namespace Krel::UI
