#include "../../../chat/kit/KitScene.h"
#include "extras/chat/kit/PredefinedInputLists.h"
#include "extras/chat/kit/QuibTheme.h"

using namespace Quib::UI;
using testing::ElementsAre;

using ChatKitExtras = KitScene;

TEST_F(ChatKitExtras, ListsThePhrasesThatItBringsAlong)
{
    using namespace PredefinedInputLists;
    EXPECT_THAT(GetAllTags(), ElementsAre("greetings", "battle"));
    EXPECT_THAT(GetAllPhrases("battle"), ElementsAre("good_luck", "well_played"));
    EXPECT_TRUE(GetAllStickers("battle").empty());
    EXPECT_FALSE(GetSticker("good_luck"));
    for (const char* phrase : {"hello", "thanks", "hello"})
        AddPhraseToRecent(phrase);
    EXPECT_THAT(GetRecentPhrases(), ElementsAre("thanks", "hello"));
}

TEST_F(ChatKitExtras, ThemeComponentsApplyAThemeOnlyIfThereIsOne)
{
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
    EXPECT_EQ(themedImage().GetColor(), (Engine::Color{1, 0, 0, 0.5f}));
    EXPECT_EQ(themedImage().GetSprite().Id(), "chosen");
    QuibTheme::Instance().currentTheme.reset();
}
