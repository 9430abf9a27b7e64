/*
 * Covers the phrase lists that the chat kit brings along, their replacement by another provider,
 * and components that take colour and sprite from a theme. Lists and theme are reached through
 * shared access points, so a test that changes the provider or the theme undoes it at its end.
 */
#include "../../../chat/kit/KitScene.h"
#include "extras/chat/kit/PredefinedInputLists.h"
#include "extras/chat/kit/QuibTheme.h"

using namespace Quib::UI;
using testing::ElementsAre;

using ChatKitExtras = KitScene;

TEST_F(ChatKitExtras, ListsThePhrasesThatItBringsAlong)
{
    auto& lists = IPredefinedInputLists::Current();
    EXPECT_THAT(lists.GetAllTags(), ElementsAre("greetings", "battle"));
    EXPECT_THAT(lists.GetAllPhrases("battle"), ElementsAre("good_luck", "well_played"));
    EXPECT_TRUE(lists.GetAllStickers("battle").empty());
    EXPECT_FALSE(lists.GetSticker("good_luck"));
    for (const char* id : {"hello", "thanks", "hello"}) {
        lists.AddPhraseToRecent(id);
        lists.AddStickerToRecent(id);
    }
    // A repeated id moves to the end instead of appearing twice, so the latest comes last.
    // Stickers are noted by id in the same way.
    EXPECT_THAT(lists.GetRecentPhrases(), ElementsAre("thanks", "hello"));
    EXPECT_THAT(lists.GetRecentStickers(), ElementsAre("thanks", "hello"));
}

TEST_F(ChatKitExtras, AnotherGameBringsListsOfItsOwn)
{
    struct Own : PredefinedInputLists
    {
        // Everything but the tags still comes from the base class, which is why the phrase "hello"
        // is found below.
        std::vector<std::string> GetAllTags() const override { return {"own"}; }
    };
    using Provider = Engine::Port<IQuibPredefinedInputDataProvider>;
    Provider::Provide(std::make_unique<Own>());
    // Current() and the port must both lead to the new lists.
    EXPECT_THAT(IPredefinedInputLists::Current().GetAllTags(), ElementsAre("own"));
    EXPECT_TRUE(Provider::Get().GetPhrase("hello")) << "as messages ask for it";
    Provider::Provide(nullptr);
}

TEST_F(ChatKitExtras, ThemeComponentsApplyAThemeOnlyIfThereIsOne)
{
    // Builds a new image on each call, so that its components are added under the theme of that
    // moment.
    const auto themedImage = [&]() -> Engine::Image& {
        auto& image = world.Create("Themed", &top).Add<Engine::Image>();
        image.SetColor({0, 0, 1, 0.5f});
        image.Object().Add<ThemeImageColor>();
        image.Object().Add<ThemeImageButton>().SetInteractable(false);
        return image;
    };
    EXPECT_EQ(themedImage().GetColor(), (Engine::Color{0, 0, 1, 0.5f}));
    EXPECT_FALSE(themedImage().GetSprite().IsSet());

    QuibTheme::Instance().currentTheme = {.sprites = {Engine::AssetRef<Engine::Sprite>("chosen")},
                                          .primary = {1, 0, 0, 1}};
    // The theme sets red, green and blue; the alpha of 0.5 remains that of the image.
    EXPECT_EQ(themedImage().GetColor(), (Engine::Color{1, 0, 0, 0.5f}));
    EXPECT_EQ(themedImage().GetSprite().Id(), "chosen");
    QuibTheme::Instance().currentTheme.reset();
}
