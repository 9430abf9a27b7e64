/*
 * Shows the quest that QuestManager holds as active and turns newly gained progress into flying
 * stars. SetUpQuest compares the quest with the progress last shown, keeps the difference in
 * lastProgressDelta and draws the bar without it. FlyStars later takes that difference, lets the
 * stars fly, fills the bar and calls SetUpQuest again. While `spawner` is set, a flight is on and
 * SetUpQuest returns at once, so FlyStars must clear it first. ClaimQuest leads back to SetUpQuest
 * and RefreshQuest through the callbacks of RewardClaim.
 */
#include "ui/events/quests/QuestGroupController.h"

#include "animation/ClipPlayer.h"
#include "audio/AudioManager.h"
#include "data/gamedata/TableLookup.h"
#include "data/store/Products.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "model/gamedata/GamedataWrapper.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/IGameItems.h"
#include "net/services/AchievementService.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/FlyingIconSpawnerController.h"
#include "ui/common/hub/MainHub.h"
#include "ui/events/EventHelpers.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/chests/GuildChestTooltipController.h"
#include "ui/store/rewards/RewardClaim.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Trevane::Localize;

namespace {

const Engine::ComponentClasses<QuestGroupController> questGroupClass;

constexpr char ANIM_GROUP_IDLE[] = "BtnStarChestGroupIdle";
constexpr char ANIM_GROUP_READY[] = "BtnStarChestGroupOpen";
constexpr char ANIM_GROUP_INCREASE[] = "BtnStarChestGroupIncrease";
constexpr char ANIM_GROUP_COOLDOWN[] = "BtnStarChestGroupCooldown";

// Gives nothing without a quest, without gamedata or if the quest has no row. The result is a
// copy, so callers may keep it.
std::optional<Gamedata::AchievementData> GetQuestsData(const std::optional<UserQuest>& quest)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    const auto* row = gamedata && quest ? FindByPK(gamedata->achievements, quest->id) : nullptr;
    return row ? std::optional(*row) : std::nullopt;
}

// Stands in for the drops of a claim's reply if it has none. An empty row gives an empty list.
std::vector<ProductDrop> GetListedRewards(const Gamedata::AchievementData& row)
{
    std::vector<ProductDrop> drops;
    for (const auto& reward : row.rewards)
        drops.push_back({Neighbour<IGameItems>().TypeOf(reward.key), reward.key, GetValue(reward)});
    return drops;
}

} // namespace

void QuestGroupController::OnCreate()
{
    using Ids = Tzor::Trevane::GameEventsConstants;
    auto& events = Tzor::Trevane::GameEventsManager::Instance();
    events.RegisterWhileActive(Ids::QUEST_RECEIVED, this, &QuestGroupController::RefreshQuest);
    events.RegisterWhileActive(Ids::QUEST_UPDATED, this, &QuestGroupController::SetUpAndRefreshQuest);
    if (isGuildQuest) {
        events.RegisterWhileActive(Ids::ON_GUILD_TAB_BECAME_ACTIVE, this, &QuestGroupController::RefreshQuest);
        events.RegisterWhileActive(Ids::ON_CURRENT_GUILD_UPDATED, this, &QuestGroupController::SetUpQuest);
    }
}

void QuestGroupController::OnEnable()
{
    SetUpQuest();
    if (!isGuildQuest) // the guild's page fetches its quest
        StartRoutine(FetchNextLogs());
}

void QuestGroupController::OnDisable()
{
    // The stars were put on a canvas by WindowsManager, not under this widget, so they wouldn't
    // vanish with it.
    if (spawner)
        spawner.Get()->Destroy();
}

void QuestGroupController::SetUpAndRefreshQuest()
{
    SetUpQuest();
    RefreshQuest();
}

void QuestGroupController::SetUpQuest()
{
    // A flight in progress must not have its quest or bar replaced; FlyStars calls this method
    // again when it ends.
    if (spawner || !QuestManager::Existing())
        return;
    // Unflown progress belongs to one quest. If the id has changed it is dropped, or the next
    // quest would be shown with too little progress.
    const auto before = std::exchange(activeQuest, QuestManager::Instance().GetActiveQuest(isGuildQuest));
    if (!before || !activeQuest || before->id != activeQuest->id)
        lastProgressDelta = 0;
    // A guild quest that is full but not marked completed gets the waiting look too, and its
    // progress isn't stored.
    if (!activeQuest || (isGuildQuest && !activeQuest->completed && activeQuest->progress == activeQuest->total))
        return SetClaimedState();

    // The old value must be read before it is overwritten. Example: 3 shown last and 5 now give a
    // delta of 2 and store 5; a second call gains 0 and keeps the 2. If progress falls below the
    // stored value, the delta stops at 0.
    const int gained = activeQuest->progress - QuestManager::GetLastQuestProgress(activeQuest->id);
    QuestManager::SetQuestProgress(activeQuest->id, activeQuest->progress);
    lastProgressDelta = std::max(lastProgressDelta + gained, 0);
    ShowProgress();
    if (lastProgressDelta > 0 && Object().IsActive())
        StartRoutine(AnimateUnlessAsked());
}

// Shows the quest without the progress whose stars haven't flown yet.
void QuestGroupController::ShowProgress()
{
    if (const auto row = GetQuestsData(activeQuest)) {
        const std::string name = Localize(row->title, {std::to_string(activeQuest->total)});
        questName.Get()->SetText(name);
        openQuestName.Get()->SetText(name);
        questIcon.Get()->SetSprite(FindNamedIcon(row->icon));
        openQuestIcon.Get()->SetSprite(FindNamedIcon(row->icon));
    }
    // With progress 5 of 5 and a delta of 2, the bar shows 3/5 and the claim button stays hidden
    // until the stars have landed.
    const int shown = activeQuest->progress - lastProgressDelta;
    const bool isClaimable = shown >= activeQuest->total;
    SafeSetActive(timerController, false);
    SafeSetActive(openState, isClaimable);
    SafeSetActive(questProgress, !isClaimable);
    questProgress.Get()->StopRoutines();
    // The divisor is at least 1, so a total of 0 doesn't divide by zero.
    questProgress.Get()->Set(static_cast<float>(shown) / static_cast<float>(std::max(activeQuest->total, 1)),
                             fmt::format("{}/{}", shown, activeQuest->total));
    PlayClip(isClaimable ? ANIM_GROUP_READY : ANIM_GROUP_IDLE);
}

void QuestGroupController::SetClaimedState()
{
    lastProgressDelta = 0;
    const auto expiry = static_cast<double>(QuestManager::Instance().GetExpireTime(isGuildQuest));
    // An expiry of 0, as before the first log, or one in the past leaves the timer hidden and
    // unstarted.
    const bool isCounting = expiry >= LocalPlayer::ServerTime();
    SafeSetActive(questProgress, false);
    SafeSetActive(openState, false);
    SafeSetActive(timerController, isCounting);
    questIcon.Get()->SetSprite(FindNamedIcon("PVP/pf_icon_free_chest_off"));
    questName.Get()->SetText(Tzor::Trevane::Localize("ID_GLOBAL_NEXT_QUEST_IN"));
    PlayClip(ANIM_GROUP_COOLDOWN);
    if (isCounting)
        timerController.Get()->Init(expiry);
}

void QuestGroupController::PlayClip(std::string_view name)
{
    Object().Get<Engine::ClipPlayer>()->Replay(name);
}

// Fetches the next quest log when the current one has expired and the player looks at the page. The request comes a
// second late on purpose: the server's clock may be behind, and the server sends the player's own next log by itself.
Engine::Routine QuestGroupController::FetchNextLogs()
{
    constexpr double INTERVAL = 60; // seconds between two requests, if the first one fails
    for (;;) {
        co_await Engine::Until([this] {
            const int64_t expiry = QuestManager::Existing() ? QuestManager::Instance().GetExpireTime(false) : 0;
            // An expiry of 0 means that no log has come yet. With an expiry of 1000, the request
            // goes out once the server's time is past 1001.
            return expiry > 0 && static_cast<double>(expiry + 1) < LocalPlayer::ServerTime() && IsPageShown();
        });
        ClientManager::Instance().Get<AchievementService>().GetAchievements(
            false, nextLog.Expect([this](const Model::AchievementsQuestsResponse& reply) {
                if (!reply.quests.empty())
                    SetUpQuest();
            }));
        // If a new log has moved the expiry ahead by then, the loop rests in the wait above;
        // otherwise it asks again.
        co_await Engine::Seconds(INTERVAL);
    }
}

// If the page that shows the quest hasn't called AnimateNewQuestProgress after some seconds, RefreshQuest does.
Engine::Routine QuestGroupController::AnimateUnlessAsked()
{
    constexpr double PATIENCE = 3; // seconds
    co_await Engine::Seconds(PATIENCE);
    // FlyStars sets the delta to 0 when it takes it, so a flight that has begun isn't repeated.
    if (lastProgressDelta > 0)
        RefreshQuest();
}

bool QuestGroupController::IsPageShown() const
{
    const IMainHub* hub = IMainHub::Find();
    return !hub || hub->GetCurrentTabType() == (isGuildQuest ? HubScreens::CHAT : HubScreens::BATTLE);
}

// The stars fly above all pages, so they must be removed when the player turns to another page.
void QuestGroupController::OnUpdate()
{
    // Destroying the object empties the handle, which ends the waits for the stars in FlyStars.
    if (spawner && !IsPageShown())
        spawner.Get()->Destroy();
}

// Returns whether there is progress to fly, read before FlyStars can reset it. In an inactive
// widget onComplete is dropped; otherwise FlyStars calls it at its end, even if no star flies.
bool QuestGroupController::AnimateNewQuestProgress(std::function<void()> onComplete)
{
    if (!Object().IsActive())
        return false;
    const bool hasGrown = lastProgressDelta > 0;
    StartRoutine(FlyStars(std::move(onComplete)));
    return hasGrown;
}

Engine::Routine QuestGroupController::FlyStars(std::function<void()> onComplete)
{
    constexpr float INTERVAL = 0.2f; // seconds between two stars

    // The stars fly to where the quest is now, so a page that has just opened must have come to rest.
    co_await Engine::Until([this, place = glm::vec3()]() mutable {
        // `place` holds the position from the previous check, so the widget is at rest when two
        // checks in a row agree. An earlier flight must also have ended and popups must be closed.
        const glm::vec3 before = std::exchange(place, Object().WorldPosition());
        return place == before && !spawner && IsPageShown() &&
               WindowsManager::GetWindowCountForLayer(UILayer::POPUP) == 0;
    });

    // Several routines may be waiting above. The first to get here takes the whole delta; the
    // others find 0 and skip the stars.
    const int delta = std::exchange(lastProgressDelta, 0);
    if (auto* stars = delta > 0
                          ? UIPrefabsManager::Load<FlyingIconSpawnerController>(FlyingIconSpawnerController::TEMPLATE)
                          : nullptr) {
        spawner = &stars->Object();
        WindowsManager::AddToCanvas(stars->Object(), UILayer::SCREEN);
        AudioManager::PlayIdFromAudioBank("ui_star_fly");

        // A delta above 0 implies an active quest, because SetClaimedState resets it. The copy is
        // needed since SetUpQuest may replace activeQuest once the stars are destroyed, while the
        // bar is still filling.
        const UserQuest quest = *activeQuest;
        const Engine::Awaited<> first, last;
        // The stars aren't owned by the widget, so the callback holds a handle and tests it before
        // use.
        const auto onArrival = [self = Engine::Handle(this), first] {
            first();
            if (self)
                self.Get()->PlayClip(ANIM_GROUP_INCREASE);
        };
        const int count = stars->SpawnObjects({.amount = delta,
                                               .origin = stars->Object().WorldPosition(),
                                               .target = questIcon.Get()->Object().WorldPosition(),
                                               .objectType = "_quest",
                                               .time = 1,
                                               .interval = INTERVAL,
                                               .onArrival = onArrival,
                                               .onComplete = last});
        // `last` and the spawner's end are tested as well, or the routine would hang if no star
        // arrived.
        co_await Engine::Until([&] { return first.IsThere() || last.IsThere() || !spawner; });
        // The bar fills while the stars land: 5 stars at 0.2 seconds take 1 second.
        co_await questProgress.Get()->AnimateWithTextRoutine(quest.progress - delta, quest.progress, quest.total, {},
                                                             INTERVAL * static_cast<float>(count));
        co_await Engine::Until([&] { return last.IsThere() || !spawner; });
        if (Engine::SceneObject* done = std::exchange(spawner, nullptr).Get())
            WindowsManager::RemoveFromCanvas(*done);
    }
    if (onComplete)
        onComplete();
    SetUpQuest();
}

void QuestGroupController::ClaimQuest()
{
    if (!activeQuest || !activeQuest->completed || activeQuest->progress < activeQuest->total)
        return;

    // The reply replaces `activeQuest` by the next quest, so the claimed quest's row is looked up now.
    const auto row = GetQuestsData(activeQuest).value_or(Gamedata::AchievementData());
    // The chest's id is what follows the last underscore, "gold" for "quest_gold". Without an
    // underscore, npos + 1 wraps to 0 and the whole string is taken.
    const auto answer = RewardClaim{.owner = this,
                                    .chestId = row.productReward.substr(row.productReward.rfind('_') + 1),
                                    .origin = Object().WorldPosition(),
                                    .onGranted = [this] { SetUpQuest(); },
                                    .onShown = [this] { RefreshQuest(); }}
                            .Begin();
    ClientManager::Instance().Get<AchievementService>().ClaimAchievement(
        activeQuest->id, isGuildQuest, [answer, row](const Error& error, const Model::ClaimQuestResponse& reply) {
            const bool hasDrops = reply.rewards && reply.rewards->drops;
            answer(error, {.drops = hasDrops ? *reply.rewards->drops : GetListedRewards(row)});
        });
}

void QuestGroupController::OnClickReward()
{
    const auto row = GetQuestsData(activeQuest);
    if (!row)
        return;
    // "quest_gold" in league 3 gives "quest_gold_3". If no product has this id, the tooltip is
    // still shown, but without chest data.
    const std::string chestId = fmt::format("{}_{}", row->productReward, LocalPlayer::Stat().league);
    const auto chest = FindProductById(chestId);
    // `guildXp` is an empty pack for the player's tooltip and one value for the guild's, so both
    // forms of Init are served.
    const auto show = [&](auto* tooltip, auto... guildXp) {
        if (!tooltip)
            return;
        tooltip->Init(chestId, chest ? Model::GetChestDataForProduct(*chest) : std::nullopt, guildXp...);
        GlobalTooltipController::ShowTooltip(tooltip, questIcon.Get()->Object(), UILayer::DIALOGUE);
    };
    if (isGuildQuest)
        show(UIPrefabsManager::Load<GuildChestTooltipController>(GuildChestTooltipController::TEMPLATE), row->guildXp);
    else
        show(UIPrefabsManager::Load<ChestContentsTooltipController>("Krel/Tooltips/QuestRewardTooltip"));
}

} // namespace Krel::UI
