/*
 * Checks what the screen shows of cards: the frame, label and progress of a single one, the order
 * and rows of a collection, and the places in a deck or draft. Cells and displays are loaded from
 * their prefabs and read by the names of the objects in them, so renaming such an object breaks a
 * test. Decks are compared as a text of ten signs made by Order, in which a card in the wrong
 * place is easy to see. Several tests use one view for all their cases on purpose, to find what a
 * former card leaves behind.
 */
#include "CardScene.h"
#include "canvas/CanvasGroup.h"
#include "graphics/images/Sprite.h"
#include "ui/cards/collection/CardCollectionAdapter.h"
#include "ui/cards/decks/PlayerDeckDisplayController.h"

namespace Krel::UI {

using testing::ElementsAre;

namespace {

struct CardViews : CardScene
{
    // Order writes a unit as its index in this list, so moving an id changes the expected texts of
    // the deck and draft tests.
    const std::vector<std::string> units{"card_thornguard",  "card_acorn_slingers", "card_dusk_moths", "card_mossback",
                                         "card_shellwright", "card_needlepost",     "card_hailburst",  "card_bogleech"};

    static std::string SpriteOf(const Engine::SceneObject& top, std::string_view name)
    {
        return Named(top, name).Get<Engine::Image>()->GetSprite().Get()->name;
    }

    static UserCards CardsOf(const std::vector<std::string>& ids, int level = 1)
    {
        UserCards cards;
        for (const std::string& id : ids)
            cards.push_back(CardRules::DisplayCard(id, level));
        return cards;
    }

    PlayerDeckDisplayController& Display()
    {
        return *Load<Engine::RectTransform>("Skin/SampleDeckDisplay").Object().Get<PlayerDeckDisplayController>();
    }

    // Units by their numbers, T for the tower, A for the ability, - for an empty place.
    std::string Order(const PlayerDeckDisplayController& display) const
    {
        std::string order;
        for (const auto& cell : display.Cards()) {
            const CardModelPtr card = cell.Get()->Card();
            // The empty place has to be asked for first, since the other branches read the card. A
            // unit that isn't in the list would show as 8, the index of its end.
            order += !card                                ? "-"
                     : card->cardType == CardTypes::TOWER ? "T"
                     : card->cardType == CardTypes::SPECIAL
                         ? "A"
                         : std::to_string(std::ranges::find(units, card->id) - units.begin());
        }
        return order;
    }
};

} // namespace

TEST_F(CardViews, EachKindOfCardHasItsFrameCostAndLabel)
{
    struct Case
    {
        CardTypes type;
        int rarity;
        int availableDate;
        int level;
        std::string frame;
        std::string label;
    };
    // Rarity 0 to 3 gives troops and spells the frames 01 to 04, while a tower or an ability has
    // its own frame at any rarity tested here. The label tells the level, or that it is the
    // highest. It is empty and hidden for level 0 and for an ability. A date of -1 shows "soon" in
    // place of level 1.
    const std::vector<Case> cases{
        {CardTypes::TROOP, 0, 0, 3, "card_frame_01", "ID_CARD_SLOT_LEVEL 3"},
        {CardTypes::SPELL, 2, 0, CardRules::MaxLevel(2), "card_frame_03", "ID_GLOBAL_CARD_MAX_LEVEL"},
        {CardTypes::TROOP, 3, 0, 0, "card_frame_04", ""},
        {CardTypes::TOWER, 3, 0, 2, "card_frame_tower", "ID_CARD_SLOT_LEVEL 2"},
        {CardTypes::SPECIAL, 0, 0, 2, "card_frame_ability", ""},
        {CardTypes::TROOP, 1, -1, 1, "card_frame_02", "ID_CARD_SLOT_SOON"},
    };
    // The same cell takes all cases, so Init also has to undo the last one: the cost that a tower
    // hides must be back for the ability after it.
    auto& cell = Load<UICharacterCardController>(UICharacterCardController::CELL_PREFAB);
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.frame);
        CardModel card;
        card.cardType = expected.type;
        card.rarity = expected.rarity;
        card.availableDate = expected.availableDate;
        cell.Init(AddCard(card)->id, expected.level, UICharacterCardController::AlwaysActive);

        const Engine::SceneObject& view = cell.Object();
        EXPECT_EQ(SpriteOf(view, "Frame"), expected.frame);
        // The test card names no picture, so the cell falls back to this one.
        EXPECT_EQ(SpriteOf(view, "Icon"), "icon_card_unreleased");
        EXPECT_EQ(TextOf(view, "MainText"), expected.label);
        EXPECT_EQ(Named(view, "LabelImage").IsActive(), !expected.label.empty());
        EXPECT_EQ(Named(view, "Cost").IsActive(), expected.type != CardTypes::TOWER);
        // A tower of rarity 3 has no sheen, so rarity alone doesn't decide it.
        EXPECT_EQ(Named(view, "Sheen").IsActive(), expected.frame == "card_frame_04");
    }
}

TEST_F(CardViews, ACellIsGreyForWhatIsntOwnedAndKeepsItsCardOverAnUnknownOne)
{
    auto& cell = Load<UICharacterCardController>(UICharacterCardController::CELL_PREFAB);
    // An empty cell is filled first, so the count of children below shows whether the second Init
    // replaced its view or added another.
    cell.Init("", -1);
    cell.Init("card_mossback", 1);
    ASSERT_TRUE(cell.View());
    EXPECT_EQ(cell.View()->Object().Parent()->ChildCount(), 1);
    // Nobody is signed in, so the card isn't owned and starts out grey. Setting the state to
    // ACTIVE takes the grey away, which is read after things have settled.
    EXPECT_EQ(Engine::CanvasGroup::Of(cell.View()->Object()).Grey(), 1);
    cell.View()->SetState(UICharacterCardView::State::ACTIVE);
    Settle();
    EXPECT_EQ(Engine::CanvasGroup::Of(cell.View()->Object()).Grey(), 0);

    // An id that isn't in the tables is reported and changes nothing, so the mossback stays in
    // view.
    cell.Init("card_of_tomorrow", 1);
    EXPECT_EQ(SpriteOf(cell.Object(), "Icon"), "card_icon_mossback");
    // Takes the error out of the list as it reads it, so nothing of it is left at the end of the
    // test.
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre("############ card_of_tomorrow"));
}

TEST_F(CardViews, AnItemFallsBackFromSpriteToTemplateToDefault)
{
    auto& view = Load<UICardView>(UICardView::ITEM_CARD);
    // The first path is the name of a sprite. The second leads to a template, whose own sprite
    // icon_sc is shown, and the third to neither, which leaves the default.
    for (const auto& [path, sprite] : std::vector<std::pair<std::string, std::string>>{
             {"icon_hc", "icon_hc"}, {"Krel/CommonIcons/pf_icon_gold", "icon_sc"}, {"nothing", "card_icon_unknown"}}) {
        view.SetConfig({.spritePath = path});
        EXPECT_EQ(SpriteOf(view.Object(), "Icon"), sprite);
    }
}

TEST_F(CardViews, TheBarTellsHowFarACardIs)
{
    using BarState = LoadoutSlotProgressBarController::BarState;
    struct Case
    {
        CardProgress progress;
        BarState state;
        std::string text;
        float fill;
    };
    // The fill is accumulated by required: 7 / 10 = 0.7. It stops at 1 for 12 of 10, though the
    // text still says 12/10, and a need of 0 gives 0 without a division. At the highest level the
    // overdraft takes the place of the need: 3 / 5 = 0.6.
    const std::vector<Case> cases{
        {{.level = 1, .maxLevel = 9, .accumulated = 7, .required = 10}, BarState::IDLE, "7/10", 0.7f},
        {{.level = 1, .maxLevel = 9, .accumulated = 12, .required = 10, .cost = 5}, BarState::UPGRADABLE, "12/10", 1},
        {{.level = 1, .maxLevel = 9}, BarState::UPGRADABLE_LOOP, "0/0", 0},
        {{.level = 9, .maxLevel = 9, .accumulated = 3, .overdraft = 5}, BarState::MAX, "3/5", 0.6f},
    };
    auto& bar = *Load<LoadoutSlotController>(LoadoutSlotController::CHARACTER_SLOT).ProgressBar();
    for (const Case& expected : cases) {
        bar.Set(expected.progress);
        EXPECT_EQ(bar.State(), expected.state) << expected.text;
        EXPECT_EQ(TextOf(bar.Object(), "Label"), expected.text);
        EXPECT_FLOAT_EQ(bar.Object().Get<ProgressBarController>()->Fill(), expected.fill);
    }
}

TEST_F(CardViews, TheAverageCostRoundsHalvesToEven)
{
    // 13 / 4 = 3.25 and 15 / 4 = 3.75 both lie halfway between two tenths. The even tenth wins, so
    // one goes down to 3.2 and the other up to 3.8; rounding halves up would give 3.3 for the
    // first.
    for (const auto& [total, average] : std::vector<std::pair<int, double>>{{13, 3.2}, {15, 3.8}}) {
        EditTables([&, total = total](GamedataWrapper& data) {
            // All other costs become 0, so the sum is the total and the average depends on nothing
            // in the content.
            for (CardModel& card : data.cards.items)
                card.cost = card.id == units[0] ? total : 0;
        });
        // Five ids, but "gone" isn't in the tables and doesn't count, so the sum is divided by 4.
        EXPECT_EQ(CardRules::AverageCost(std::vector<std::string>{units[0], units[1], "gone", units[2], units[3]}),
                  average);
    }
    // No cards give 0 and not a division by zero.
    EXPECT_EQ(CardRules::AverageCost({}), 0);
}

TEST_F(CardViews, CardsAreSortedByTheKeysOfEachModeAndStandInRowsOfFour)
{
    using CardCollectionAdapter::SortMode;
    // Cards a and c are equal in rarity, league and cost, so their order shows how each mode
    // settles a tie. LEAGUE puts c first, since "Ähre" comes before "Zeder" in a dictionary,
    // though not by its bytes. The other two modes put a first.
    EditTables([](GamedataWrapper& data) {
        for (const auto& [id, rarity, league, cost, name] :
             std::vector<std::tuple<const char*, int, int, int, const char*>>{{"a", 1, 0, 2, "Zeder"},
                                                                              {"b", 0, 1, 3, ""},
                                                                              {"c", 1, 0, 2, "Ähre"},
                                                                              {"d", 0, 2, 1, ""},
                                                                              {"e", 1, 0, 5, ""}}) {
            CardModel& card = data.cards.items.emplace_back();
            std::tie(card.id, card.rarity, card.arenaUnlock, card.cost, card.localizationName) =
                std::tuple(id, rarity, league, cost, name);
        }
    });
    // Given out of order, so that a sort which does nothing fails in every mode.
    const UserCards cards = CardsOf({"e", "d", "a", "b", "c"});
    for (const auto& [mode, expected] : std::vector<std::pair<SortMode, std::string>>{
             {SortMode::RARITY, "bdace"}, {SortMode::LEAGUE, "caebd"}, {SortMode::COST, "dacbe"}}) {
        UserCards sorted = cards;
        CardCollectionAdapter::SortUserCardList(sorted, mode);
        std::string order;
        for (const UserCardPtr& card : sorted)
            order += card->id;
        EXPECT_EQ(order, expected);
    }

    // Five cards at four to a row make two rows, which follow the header: three cells in all. The
    // index counts the header too, so the second row has 2 and holds the fifth card alone.
    std::vector<CellConfig> cells{{CellConfig::HEADER}};
    CellConfig::AddRows(cells, cards);
    ASSERT_EQ(cells.size(), 3);
    EXPECT_EQ(cells[2].indexInList, 2);
    EXPECT_THAT(cells[2].cardConfigs, ElementsAre(cards[4]));
    CellConfig::AddRows(cells, cards, LoadoutSlotController::CHARACTER_SLOT, true);
    ASSERT_EQ(cells.size(), 4) << "a wide row has room for all five";
    EXPECT_EQ(cells[3].prefab, CellConfig::WIDE_ROW);
}

TEST_F(CardViews, ADeckIsShownInItsOrderWithItsOwnersLevels)
{
    // There are three towers here, but the display has one place for a tower and one for an
    // ability.
    const std::vector<std::string> towers{"card_tower_king", "card_tower_dew", "card_tower_dew"},
        abilities{"card_earthsong"};
    PlayerDeckDisplayController& display = Display();
    display.Init(CardsOf(units), CardsOf(towers), CardsOf(abilities), "<size=90>Mine");
    // Units 0 to 3 fill the first half and 4 to 7 the second, each from its far end, so they read
    // backwards.
    EXPECT_EQ(Order(display), "3210T7654A");
    // The name is shown as it was typed: its tag stays text and doesn't change the size.
    EXPECT_EQ(Named(display.Object(), "DeckName").Get<Engine::Label>()->ShownText(), "<size=90>Mine");
    const auto firstCell = display.Cards().front();

    UserCards mixed = CardsOf(units);
    for (const auto* others : {&towers, &abilities})
        std::ranges::copy(CardsOf(*others), std::back_inserter(mixed));
    display.InitUnfiltered(mixed);
    // From one mixed list the units go to the two halves by turns, even ones to the first and odd
    // ones to the second.
    EXPECT_EQ(Order(display), "6420T7531A");

    Tzor::Client::Model::UserDeck deck{.abilities = abilities, .towers = towers, .cards = units};
    // The unknown id stands in for unit 0 and leaves that place empty. The other cards don't move
    // up.
    deck.cards[0] = "card_of_tomorrow";
    display.Init(&deck, CardsOf({"card_tower_dew"}), 7);
    EXPECT_EQ(Order(display), "321-T7654A");
    // The handle from the first Init still holds, so the later ones fill the same cells and don't
    // build new ones.
    EXPECT_TRUE(firstCell);
}

TEST_F(CardViews, ADraftFillsItsCellsOneByOneAlsoWhenItIsResumed)
{
    // A tower and an ability lie between the units, to show that they take their own places and
    // don't disturb the turns of the units: 0 and 2 go to the first half, 1 and 3 to the second.
    const UserCards picks = CardsOf({units[0], "card_tower_dew", units[1], units[2], "card_earthsong", units[3]});
    PlayerDeckDisplayController& live = Display();
    live.InitForDraft(10);
    EXPECT_EQ(Order(live), "----------");
    UserCards loadout;
    for (const UserCardPtr& pick : picks)
        live.InitDraftCard(*loadout.emplace_back(pick), loadout, 10);
    EXPECT_EQ(Order(live), "T02--A13--");

    PlayerDeckDisplayController& resumed = Display();
    // Gets the last pick with the whole list and no InitForDraft before. The result must be the
    // same as after six single picks, so the places have to follow from the list and not from
    // earlier calls.
    resumed.InitDraftCard(*picks.back(), picks, 10);
    EXPECT_EQ(Order(resumed), Order(live));
}

} // namespace Krel::UI
