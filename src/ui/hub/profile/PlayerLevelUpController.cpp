/*
 * Presents a new player level as a timed sequence. Init announces the event, fills the towers and
 * rewards, hides the groups that have nothing to show and then starts Reveal. Reveal plays the
 * king tower, then the arena tower and at last the rewards, each step waiting for the one before.
 * The level label starts with the old level until ChangeText replaces it, and the close button
 * stays off until the window's intro has ended.
 */
#include "ui/hub/profile/PlayerLevelUpController.h"

#include "animation/AnimatorExtension.h"
#include "data/gamedata/Progression.h"
#include "data/player/CardManager.h"
#include "data/store/Products.h"
#include "engine/Port.h"
#include "engine/ports/SocialNetwork.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "ui/cards/CardTexts.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/hub/ExternalLinks.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::TutorialTriggers;

static const Engine::ComponentClasses<PlayerLevelUpController> playerLevelUpClass;

void PlayerLevelUpController::Init(LevelUpConfig config)
{
    GameEventsManager::Instance().BroadcastMessage(Tzor::Trevane::GameEventsConstants::PLAYER_LEVEL_UP);
    // Has to be stored before ShowRewards runs, which looks up the rewards by it; ChangeText needs
    // it later.
    newLevel = config.newLevel;
    levelText.Get()->SetText(std::to_string(config.oldLevel));
    closeButton.Get()->interactable = false;

    const bool hasTowers = ShowTowers(config.oldLevel);
    const bool hasRewards = ShowRewards();
    SafeSetActive(kingTowerGroup, hasTowers);
    SafeSetActive(arenaTowerGroup, hasTowers);
    SafeSetActive(rewards, hasRewards);
    // Reveal starts after the groups are switched on or off, as it plays animations on them. The
    // flags keep it away from parts that weren't filled.
    StartRoutine(Reveal(hasTowers, hasRewards));

    ExternalLinks::TrackAttribution(fmt::format("level_{}", newLevel)); // sent only for levels that have a token
    Engine::Port<Engine::SocialNetwork>::Get().LogEvent("fb_mobile_level_achieved", newLevel,
                                                        {{"fb_level", std::to_string(newLevel)}});
}

bool PlayerLevelUpController::ShowTowers(int oldLevel)
{
    const UserCards towers = CardManager::Instance().GetEquippedTowers();
    // Gives null for a slot past the end of the list or without a tower, so a short list is no
    // problem.
    const auto modelAt = [&](size_t slot) {
        return slot < towers.size() && towers[slot] ? CardRules::Find(towers[slot]->id) : nullptr;
    };
    // Slot 0 is the king tower and slot 1 the arena tower. If either is missing, neither is shown.
    const CardModelPtr king = modelAt(0), arena = modelAt(1);
    if (!king || !arena)
        return false;
    const StatsDisplayController::Options growth{.animateIn = true,
                                                 .upgradePreview = true,
                                                 .removeUnchanged = true,
                                                 .widgetPath = StatsDisplayController::LEVEL_UP_WIDGET};
    // Both towers get the old level: for a rise from 7 to 8 this is 7, and upgradePreview asks for
    // the gain on top of it.
    kingStats.Get()->SetStats(king, oldLevel, growth);
    arenaStats.Get()->SetStats(arena, oldLevel, growth);
    arenaTowerName.Get()->SetText(UICardUtility::GetLocalizedName(*arena));
    return true;
}

bool PlayerLevelUpController::ShowRewards()
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    // The rewards are those of the level just reached, so a rise from 7 to 8 reads the entry for
    // 8. Without game data or such an entry, the list stays empty and the caller hides the group.
    const auto* level = gamedata ? FindByPK(gamedata->playerExperience, newLevel) : nullptr;
    std::vector<Consumable> gains;
    if (level)
        std::ranges::transform(GetLevelDrops(*gamedata, *level), std::back_inserter(gains),
                               Tzor::Client::Model::ToConsumable);
    if (!gains.empty())
        rewards.Get()->Init(gains);
    return !gains.empty();
}

Engine::Routine PlayerLevelUpController::Reveal(bool hasTowers, bool hasRewards)
{
    co_await Engine::Seconds(sequenceStartDelay);
    if (hasTowers) {
        // Each of these is handed to an animation as its callback and then awaited, which holds
        // back the next step until the callback has run.
        const Engine::Awaited<> kingCounted, arenaCounted;
        // The group's own animation must end before the numbers start to count.
        co_await Tzor::Trevane::AnimatorExtension::PlayWithCallback(kingTowerGroup);
        kingStats.Get()->AnimatsStatsIn(kingCounted, true, true, true);
        co_await kingCounted;

        // The rewards appear as soon as the first of these two animations has ended.
        StartRoutine(Tzor::Trevane::AnimatorExtension::PlayWithCallback(arenaTowerGroup, arenaCounted));
        arenaStats.Get()->AnimatsStatsIn(arenaCounted, true, true, true);
        co_await arenaCounted;
    }
    // Without rewards or a clip player on their object, the sequence simply ends here.
    if (auto* player = hasRewards ? rewards.Get()->Object().Get<Engine::ClipPlayer>() : nullptr)
        player->Play();
}

void PlayerLevelUpController::ChangeText()
{
    levelText.Get()->SetText(std::to_string(newLevel));
}

void PlayerLevelUpController::StartStatsAnimation()
{
    // The callbacks are empty because nothing waits for these animations, unlike those in Reveal.
    kingStats.Get()->AnimatsStatsIn({}, true, true, false);
    arenaStats.Get()->AnimatsStatsIn({}, true, true, false);
}

void PlayerLevelUpController::OnWindowIntroComplete()
{
    closeButton.Get()->interactable = true;
}

void PlayerLevelUpController::OnDestroy()
{
    // Sent on destruction instead of from a button, so the tutorial hears of it however the window
    // was closed.
    GameEventsManager::Instance().BroadcastMessage(TutorialTriggers::ON_PLAYER_LEVEL_UP_DESTROYED);
}

} // namespace Krel::UI
