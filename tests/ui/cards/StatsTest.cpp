/*
 * Follows the stats of a card from the JSON of its units to the text on the screen. The first
 * tests check how a value is written and which unit an entry such as "hhp:2" leads to; two then
 * walk over the game's own cards, so a change of content can fail them as well. The last ones play
 * widgets, a panel and a tooltip frame by frame with Step. Callbacks made with Note leave their
 * names in calls, which shows both that they came and how often.
 */
#include "CardScene.h"
#include "ui/cards/stats/CardUnits.h"
#include "ui/cards/stats/StatsAnimationController.h"
#include "ui/cards/stats/StatsDisplayController.h"
#include "ui/cards/stats/StatsTooltipController.h"

namespace Krel::UI {

using namespace StatInfoUtility;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Stats : CardScene
{
    static std::vector<std::string> Values(const StatList& lines)
    {
        std::vector<std::string> values;
        for (const IStatInfo& line : lines)
            values.push_back(line.parsedValue);
        return values;
    }

    // Needs no card and no tables: the braces are added here, and the unit is parsed on its own.
    // The damage curve takes a second step after the JSON. If the key gives no line, at(0) throws
    // and the test fails.
    static IStatInfo Line(std::string_view key, const std::string& stats)
    {
        auto unit = Json::Parse<AgentData>("{" + stats + "}");
        Tzor::Simulation::AgentUtility::ParseDamageCurve(unit);
        return GetStatInfoListForAgentDataByID(key, unit).at(0);
    }

    static CardModel CardOf(std::vector<std::string> units, std::vector<std::string> stats)
    {
        CardModel card;
        card.unit = std::move(units);
        card.statsToShow = std::move(stats);
        return card;
    }

    // Loads a new widget at every call, so cases don't disturb each other. With startHidden the
    // label holds back the green part that tells of the next level.
    StatWidgetController& Widget(const IStatInfo& line, bool startHidden)
    {
        auto& widget = Load<StatWidgetController>(StatsDisplayController::LEVEL_UP_WIDGET);
        widget.Set({line, true, startHidden});
        return widget;
    }
};

} // namespace

TEST_F(Stats, AreWrittenByTheirKind)
{
    // Each case is a key, the stats of the unit and the expected text. Times are in thousandths of
    // a second and are cut, not rounded: 1050 gives 1.0 and 10999 gives 10.9. A whole second has
    // no decimal, and 12500 loses its half. Values of hsd and hrn count halves, so 3 is 1.5 and 5
    // is 2.5. With an ssz of 3, an hrn of 4 still counts as melee. A damage curve gives its lowest
    // and highest damage, 50-100.
    const std::vector<std::array<std::string, 3>> cases{
        {"hhs", R"("hhs": 1500)", "1.5 ID_STAT_CARD_SECONDS"},
        {"hhs", R"("hhs": 1050)", "1.0 ID_STAT_CARD_SECONDS"},
        {"hhs", R"("hhs": 1000)", "1 ID_STAT_CARD_SECONDS"},
        {"slt", R"("slt": 10999)", "10.9 ID_STAT_CARD_SECONDS"},
        {"dbd", R"("dbd": -320)", "320"}, // negative damage heals
        {"slt", R"("slt": 12500)", "12 ID_STAT_CARD_SECONDS"},
        {"hsd", R"("hsd": 3)", "1.5"},
        {"hsd", R"("hsd": 4)", "2"},
        {"hrn", R"("hrn": 4, "ssz": 3)", "ID_STAT_CARD_MELEE"},
        {"hrn", R"("hrn": 5, "ssz": 3)", "2.5"},
        {"dbd", R"("dbd": 100, "dcv": ["0:50", "3:100"])", "50-100"},
        {"dps", R"("dbd": -40, "hhs": 1000)", "40"},
        {"btg", R"("btg": 4)", "ID_STAT_CARD_TARGET_GROUND_AIR"},
        {"bmv", R"("bmv": 2)", "ID_STAT_CARD_MOVEMENT_AIR"},
        {"sms", R"("sms": 1)", "ID_SPEED_SLOW"},
        {"sms", R"("sms": 777)", "ID_SPEED_MEDIUM"},
        // Few or none of the game's cards show these stats.
        {"swt", R"("swt": 3)", "3"},
        {"dmd", R"("dmd": 400)", "400"},
        {"scs", R"("scs": 5)", "5"},
        {"ssr", R"("ssr": 4500)", "4.5 ID_STAT_CARD_SECONDS"},
        {"passdmg", R"("passdmg": 12)", "12"},
        {"passdia", R"("passdia": 4)", "4"},
        {"passtarg", R"("passtarg": 2)", "2"},
    };
    for (const auto& [key, stats, expected] : cases)
        EXPECT_EQ(Line(key, stats).parsedValue, expected) << stats;
}

TEST_F(Stats, SplashAndHealingHaveTheirOwnNamesAndIcons)
{
    // A value of hsd beside dbd makes it area damage, and a negative dbd makes dps healing. Both
    // change the name and the icon, though the key stays the same.
    const IStatInfo splash = Line("dbd", R"("dbd": 80, "hsd": 1)"), healing = Line("dps", R"("dbd": -40, "hhs": 1000)");
    EXPECT_EQ(splash.parsedName, "ID_STAT_CARD_AREA_DAMAGE");
    EXPECT_THAT(splash.GetIconPath(), testing::EndsWith("pf_icon_stat_area_damage"));
    EXPECT_EQ(healing.parsedName, "ID_STAT_CARD_HEAL");
    EXPECT_THAT(healing.GetIconPath(), testing::EndsWith("pf_icon_stat_drain"));
    // Goes through the whole table, so a new row without a sprite that loads fails here.
    for (const StatRow& row : StatTable::Rows())
        EXPECT_TRUE(UIPrefabsManager::LoadSprite(IStatInfo{.statType = row.type}.GetIconPath()).IsSet()) << row.name;
}

TEST_F(Stats, EntriesCountInstancesThenChildrenAndSkipWhatLeadsNowhere)
{
    // The number after the colon is a place in a list of units, with the card's own first. Three
    // hens take places 0 to 2, so hhp:2 is 100; hhp:3 is an egg with 7, and hhp:6 is past the end.
    // An unknown key, a missing or negative number, a letter and a second sumct are left out
    // without leaving a gap.
    CardModel card = CardOf(
        {"hen"}, {"hhp:2", "zzz:0", "hhp", "hhp:x", "hhp:-1", "hhp:3", "hhp:6", "sumct:0", "sumlv:0", "sumct:1"});
    card.summonCount = {3};
    card.levelOffset = {2};
    const auto model = AddCard(card, {{"hen", R"("hhp": 100, "vpn": ["egg"], "vpc": [2])"}, {"egg", R"("hhp": 7)"}});

    // The last 7 is the level of the summoned unit: card level 5 plus the offset of 2.
    EXPECT_THAT(Values(GetStatsForCard(model, 5, false)), ElementsAre("100", "7", "3", "7"));
    // Without the preview the next value equals the present one. With it the next level counts: 6
    // + 2 = 8.
    EXPECT_EQ(GetStatsForCard(model, 5, false).back().intNextValue, 7);
    EXPECT_EQ(GetStatsForCard(model, 5, true).back().intNextValue, 8);
}

TEST_F(Stats, WhatAProgramSendsOutComesAfterAllOthers)
{
    // Each unit's health is its place plus one, so the values show the order directly. The hen and
    // the fox come first, then their children egg and cub. The hen's program call comes after the
    // fox's cub although the hen stands first, and its own child echo follows it.
    const auto model = AddCard(CardOf({"hen", "fox"}, {"hhp:0", "hhp:1", "hhp:2", "hhp:3", "hhp:4", "hhp:5"}),
                               {{"hen", R"("hhp": 1, "rpn": ["call"], "vpn": ["egg"])"},
                                {"fox", R"("hhp": 2, "wpn": ["cub"])"},
                                {"egg", R"("hhp": 3)"},
                                {"cub", R"("hhp": 4)"},
                                {"call", R"("hhp": 5, "vpn": ["echo"])"},
                                {"echo", R"("hhp": 6)"}});
    EXPECT_THAT(Values(GetStatsForCard(model, 1, false)), ElementsAre("1", "2", "3", "4", "5", "6"));
}

TEST_F(Stats, AChainOfSpawnsThatLeadsBackEnds)
{
    // The hen spawns the egg and the egg spawns the hen. Place 1 is the egg with 7, place 2 the
    // hen again with 100, and place 3 is empty, because the search stops there. Without that stop
    // it would go round for ever.
    const auto model = AddCard(CardOf({"hen"}, {"hhp:1", "hhp:2", "hhp:3"}),
                               {{"hen", R"("hhp": 100, "wpn": ["egg"])"}, {"egg", R"("hhp": 7, "vpn": ["hen"])"}});
    EXPECT_THAT(Values(GetStatsForCard(model, 1, false)), ElementsAre("7", "100"));
}

TEST_F(Stats, ALevelOfChildrenLeadsToTheirStats)
{
    // At level 3 the children have level 3 + 1 = 4 through wlo, and 5 after an upgrade. The
    // popup's entry hhp:0 counts from the unit whose level was tapped: the line of wlo leads to
    // the egg's 7 and that of sumlv to the hen's 100. The line of wpc is a mere count and leads
    // nowhere.
    CardModel card = CardOf({"hen"}, {"wpc:0", "wlo:0", "sumlv:0"});
    card.statsToShowPopup = {"hhp:0"};
    const auto model =
        AddCard(card, {{"hen", R"("hhp": 100, "wpn": ["egg"], "wpc": [4], "wlo": 1)"}, {"egg", R"("hhp": 7)"}});

    const StatList lines = GetStatsForCard(model, 3, true);
    ASSERT_THAT(Values(lines), ElementsAre("4", "4", "3"));
    EXPECT_EQ(lines[1].intNextValue, 5);
    EXPECT_THAT(GetPopUpStats(lines[0], model, 3), IsEmpty());
    EXPECT_THAT(Values(GetPopUpStats(lines[1], model, 3)), ElementsAre("7"));
    EXPECT_THAT(Values(GetPopUpStats(lines[2], model, 3)), ElementsAre("100"));
    EXPECT_THAT(GetStatInfoListForSummonUnits(model, 1, 3), IsEmpty());
}

TEST_F(Stats, EveryCardShowsAllItsEntriesAndKeepsWhatItsUpgradePromises)
{
    // Ends one below the highest level, because each level is compared with the one after it.
    for (const CardModel& row : tables->cards.items)
        for (int level = 1; level < CardRules::MaxLevel(row.rarity); level++) {
            const CardModelPtr card = CardRules::Find(row.id);
            const StatList now = GetStatsForCard(card, level, true), next = GetStatsForCard(card, level + 1, true);
            // An entry that leads to no unit is left out of the list, so a list shorter than the
            // card's entries means a mistake in the content.
            ASSERT_GE(now.size(), row.statsToShow.size()) << row.id;
            // Compares line by line, so both levels must give the same lines in the same order. If
            // the next level had fewer, at would throw.
            for (size_t index = 0; index < now.size(); index++)
                EXPECT_EQ(now[index].intNextValue, next.at(index).intValue)
                    << row.id << " " << level << " " << now[index].parsedName;
        }
}

// No line may say something like "Damage per second 0". But some values of 0 are shown as words, such as "buildings".
TEST_F(Stats, NoCardTellsOfWhatItsUnitsDoNotHave)
{
    for (const CardModel& row : tables->cards.items) {
        const CardModelPtr card = CardRules::Find(row.id);
        StatList lines = GetStatsForCard(card, 1, true);
        for (const StatList& more : {GetStatsForCardPreviewTooltip(card, 1, true), GetStatsForCardFTE(card, 1, true)})
            lines.insert(lines.end(), more.begin(), more.end());
        // The size is taken before the loop, because the lines of popups are added to the same
        // list. They are checked below but not asked for popups of their own.
        for (size_t i = 0, own = lines.size(); i < own; i++)
            for (const IStatInfo& inner : GetPopUpStats(lines[i], card, 1))
                lines.push_back(inner);
        for (const IStatInfo& line : lines)
            EXPECT_TRUE(line.intValue != 0 || line.parsedValue.starts_with("ID_")) << row.id << " " << line.parsedName;
    }
}

TEST_F(Stats, AWidgetPreviewsAndCountsUp)
{
    IStatInfo health{.statType = StatTypes::HEALTH, .intValue = 100, .intNextValue = 110};
    health.parsedValue = "100";
    health.parsedDeltaValue = "10";
    EXPECT_EQ(TextOf(Widget(health, false).Object(), "StatValue"), "100<color=green> + 10</color>");
    EXPECT_EQ(TextOf(Widget(health, true).Object(), "StatValue"), "100");

    // Each case lists the texts that the label shows, in order. 1500 counts up to 1700 in cut
    // tenths, 1.5, 1.6 and 1.7, and then the difference of 0.2 appears in green. In the second
    // case the two ends count separately: the upper one reaches 11 while the lower is still 5. The
    // green 1-2 is 6 - 5 and 12 - 10.
    const std::vector<std::pair<IStatInfo, std::vector<std::string>>> cases{
        {{.intValue = 1500, .intNextValue = 1700, .timeStat = true},
         {"1.5 ID_STAT_CARD_SECONDS", "1.6 ID_STAT_CARD_SECONDS", "1.7 ID_STAT_CARD_SECONDS",
          "1.7 ID_STAT_CARD_SECONDS<color=green> + 0.2 ID_STAT_CARD_SECONDS</color>"}},
        {{.intValue = 5, .intNextValue = 6, .intSecondaryValue = 10, .intNextSecondaryValue = 12},
         {"5-10", "5-11", "6-12", "6-12<color=green> + 1-2</color>"}},
    };
    for (const auto& [line, expected] : cases) {
        StatWidgetController& widget = Widget(line, true);
        widget.PlayAnimateDelta(Note("counted"), 0.5f);
        std::vector<std::string> shown;
        // The label is read before each step, so its text before the first frame counts too. A
        // text is kept only when it differs from the last, which makes the result independent of
        // how many frames it stays.
        for (int frame = 0; frame < 120; frame++, Step())
            if (const std::string text = TextOf(widget.Object(), "StatValue"); shown.empty() || shown.back() != text)
                shown.push_back(text);
        EXPECT_EQ(shown, expected);
    }
    EXPECT_THAT(calls, ElementsAre("counted", "counted"));
}

TEST_F(Stats, ASequenceShowsWhatGrowsAndATapFinishesOneLine)
{
    auto& screen = Load<Engine::RectTransform>("Krel/3.0_DeckManagement/3.2_CardLevelUpScreen");
    auto& panel = *screen.Object().GetBelow<StatsDisplayController>();
    // With removeUnchanged the panel drops the lines that level 4 wouldn't change, so only two are
    // left to play.
    panel.SetStats(CardRules::Find("card_thornguard"), 3,
                   {.animateIn = true, .upgradePreview = true, .removeUnchanged = true});
    ASSERT_EQ(panel.Object().ChildCount(), 2); // health and damage
    // The green part with its plus sign comes at the end of a line's count, so it tells that the
    // line is done.
    const auto isFinished = [&](int line) {
        return TextOf(panel.Object().Child(line), "StatValue").find('+') != std::string::npos;
    };

    panel.AnimatsStatsIn(Note("done"), true, true, true);
    Step(3);
    // Comes while the first line still counts. It finishes that line alone: the second has to play
    // to its own end, and the callback waits for it.
    Tap(panel.Object());
    Step(3);
    EXPECT_TRUE(isFinished(0));
    EXPECT_FALSE(isFinished(1));
    EXPECT_THAT(calls, IsEmpty());
    Step(60);
    EXPECT_TRUE(isFinished(1));
    EXPECT_THAT(calls, ElementsAre("done"));
}

TEST_F(Stats, SkippingAListGoesOnToItsNextLine)
{
    auto& list = world.Create("List").Add<StatsAnimationController>();
    // Skip ends the line that is playing. The list is still playing afterwards because of the
    // second line, and the callback comes once, after both.
    list.AnimateStatList({&Widget({}, true), &Widget({}, true)}, true, Note("done"));
    for (int line = 0; line < 2; line++) {
        EXPECT_TRUE(list.IsPlaying());
        list.Skip();
        Step();
    }
    EXPECT_FALSE(list.IsPlaying());
    EXPECT_THAT(calls, ElementsAre("done"));
}

TEST_F(Stats, ATooltipStaysInViewPointsAtItsTargetAndGoesAtTheNextPress)
{
    Windows::Instance();
    Step();
    // So close to the far edges that a tooltip placed straight at it would reach out of view.
    const glm::vec2 corner(Engine::Screen::Width() - 60, Engine::Screen::Height() - 5);
    const auto show = [&] {
        return Engine::Handle(StatsTooltipController::ShowPreview(
            CardRules::Find("card_thornguard"), 1, Windows::UIScreenToWorldPoint({corner, 0}), 10, UILayer::DIALOGUE));
    };
    // A handle turns false when its object is gone. The second tooltip has to replace the first,
    // so two are never open together.
    const auto first = show(), second = show();
    Settle();
    EXPECT_FALSE(first);
    ASSERT_TRUE(second);

    // This corner has the largest x and y, so it is enough for both far edges. One pixel is
    // allowed for rounding.
    const glm::vec2 farthest =
        Windows::WorldToUIScreen(Engine::RectTransform::Of(second.Get()->Object()).WorldCorners()[2]);
    EXPECT_LE(farthest.x, Engine::Screen::Width() + 1);
    EXPECT_LE(farthest.y, Engine::Screen::Height() + 1);
    // The tooltip is pushed inwards, but its arrow still has to stand at the x of the target.
    EXPECT_NEAR(PixelOf(Named(second.Get()->Object(), "Arrow")).x, corner.x, 1);

    // A press far away from the tooltip closes it at once: no frame passes before the handle is
    // checked.
    Touch(Engine::InputEvent::POINTER_DOWN, {5, 5});
    EXPECT_FALSE(second);
    EXPECT_FALSE(StatsTooltipController::TooltipOpen());
}

} // namespace Krel::UI
