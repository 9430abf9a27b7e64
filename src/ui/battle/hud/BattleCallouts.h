#pragma once
// The floating texts of a battle, and their templates (content/ui_bundle/Krel/1.0_Battle/callouts.yaml). Positions are
// in canvas units from the middle of the screen.

#include "engine/scene/SceneObject.h"
#include "ui/common/callouts/GlobalCalloutsController.h"

#include <functional>
#include <string>

namespace Krel::UI::BattleCallouts {

inline constexpr char TEXT[] = "Krel/1.0_Battle/BattleTextCallout";
inline constexpr char LONG_TEXT[] = "Krel/1.0_Battle/BattleTextCalloutLong";
inline constexpr char MANA_USED[] = "Krel/1.0_Battle/Callouts/ManaUsed";
inline constexpr char OPPONENTS_TOWER_DESTROYED[] = "Krel/1.0_Battle/Callouts/HudTowerDestroyed";
inline constexpr char OWN_TOWER_DESTROYED[] = "Krel/1.0_Battle/Callouts/HudTowerDestroyed_Enemy";
inline constexpr char LAST_MINUTE[] = "Krel/1.0_Battle/Callouts/Time_60secs";
inline constexpr char DOUBLE_ENERGY[] = "Krel/1.0_Battle/Callouts/Time_DoubleEnergy";
inline constexpr char LAST_HALF_MINUTE[] = "Krel/1.0_Battle/Callouts/Time_30secs";
inline constexpr char FINAL_COUNTDOWN[] = "Krel/1.0_Battle/Callouts/Time_FinalCountdown";
inline constexpr char SUDDEN_DEATH[] = "Krel/1.0_Battle/Callouts/Time_SuddenDeath";
inline constexpr char EXTRA_TIME[] = "Krel/1.0_Battle/Callouts/Time_ExtraTime";
inline constexpr char MATCH_OVER[] = "Krel/1.0_Battle/Callouts/Time_MatchOver";

// Shows a text on the river between the bridges, where no unit walks. The callback may be empty; it is also called if
// the template is missing.
void Announce(const char* path, std::string text, std::function<void()> onComplete = {},
              std::optional<Engine::Color> color = {});

void ShowAt(const char* path, std::string text, glm::vec2 place);

glm::vec2 PlaceOf(const Engine::SceneObject& onCanvas);
std::string ClockText(int seconds); // like "3:00" or "0:09"

} // namespace Krel::UI::BattleCallouts
