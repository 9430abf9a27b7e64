/*
 * Draws a card from a CharConfig. Of fills the config from a CardModel, SetLabel or
 * SetReleaseLabel adds the label, and Show makes the view if needed and calls SetConfig. SetConfig
 * stores the config and then applies portrait, texts, state, frame and elite mark. The stored copy
 * stays the source for later calls: SetState changes the state in it, and OnEnable shows that
 * state again.
 */
#include "ui/cards/views/UICharacterCardView.h"

#include "data/gamedata/Cards.h"
#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/Text.h"
#include "foundation/text/TimeText.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<UICharacterCardView> characterCardClasses;

UICharacterCardView::CharConfig UICharacterCardView::CharConfig::Of(const CardModel& card)
{
    const auto colors = ::UI::UIColorsHelper::GetRarityColor(card.rarity);
    CharConfig config;
    config.spritePath = card.icon.empty() ? UNRELEASED_ICON : card.icon;
    // The frame's name does two jobs: Show picks the template by it, and SetConfig takes an empty
    // one as a request for the frame of the rarity.
    config.framePath = card.cardType == CardTypes::TOWER     ? Constants::CARD_TOWER_FRAME
                       : card.cardType == CardTypes::SPECIAL ? Constants::CARD_ABILITY_FRAME
                                                             : "";
    config.cost = card.cost;
    config.showCost = card.cardType != CardTypes::TOWER;
    config.rarity = card.rarity;
    config.mainTextColor = colors.textColor;
    config.labelColor = colors.secondaryColor;
    return config;
}

UICharacterCardView::CharConfig& UICharacterCardView::CharConfig::SetLabel(std::string main, std::string small)
{
    mainText = std::move(main);
    smallText = std::move(small);
    showLabel = !mainText.empty();
    return *this;
}

UICharacterCardView::CharConfig& UICharacterCardView::CharConfig::SetReleaseLabel(const CardModel& card)
{
    if (GetAvailableType(card) == Tzor::Client::Gamedata::AvailableType::UNRELEASED)
        return SetLabel(Localize("ID_CARD_SLOT_SOON"), Localize("ID_CARD_SLOT_AVAILABLE"));
    // A release date in the past counts as 0 seconds left. Two and a half days give 2, as the cast
    // drops the fraction; below one day the formatted time is shown instead.
    const double seconds = std::max(GetTimeSpanToRelease(card.availableDate), 0.0);
    const int days = static_cast<int>(seconds / Constants::TimeConstants::SECONDS_IN_DAY);
    return SetLabel(days < 1 ? Tzor::Trevane::TimeSpanExtension::GetFormattedTime(seconds, 1)
                             : fmt::format("{} {}", days, Localize("ID_CARD_SLOT_DAYS", {std::to_string(days)})),
                    Localize("ID_CARD_SLOT_RELEASEDIN"));
}

UICharacterCardView* UICharacterCardView::Create(Engine::SceneObject* container, std::string_view path)
{
    // The cast also gives null if the template's component is some other kind of UICardView.
    return dynamic_cast<UICharacterCardView*>(UICardView::Create(container, path));
}

void UICharacterCardView::Show(Engine::Handle<UICharacterCardView>& view, Engine::SceneObject* container,
                               const CharConfig& config)
{
    // The template is chosen only when a view is made. An existing view keeps its template and
    // just takes the new config.
    if (!view && container)
        view = Create(container, config.framePath == Constants::CARD_TOWER_FRAME     ? TOWER_CARD
                                 : config.framePath == Constants::CARD_ABILITY_FRAME ? ABILITY_CARD
                                                                                     : CHARACTER_CARD);
    if (view)
        view.Get()->SetConfig(config);
}

std::string UICharacterCardView::GetFrameIconForRarity(int rarity)
{
    return fmt::format("card_frame_0{}", rarity + 1);
}

// The base has a SetConfig and a private config of its own, and its SetConfig isn't virtual. A
// call through a UICardView pointer therefore doesn't come here and leaves this config as it was.
void UICharacterCardView::SetConfig(const CharConfig& value)
{
    config = value;
    SetIcon(config.spritePath);
    SetView();
    ShowState(true);
    SetFrame(config.framePath.empty() ? GetFrameIconForRarity(config.rarity) : config.framePath);
    SetModState();
}

void UICharacterCardView::SetView()
{
    if (PulseTextController* text = mainText.Get()) {
        text->SetText(config.mainText);
        text->SetColor(config.mainTextColor);
    }
    RichTextExtension::Text(costText, std::to_string(config.cost));
    if (Engine::Label* text = smallText.Get()) {
        text->SetText(config.smallText);
        text->SetColor(config.mainTextColor);
    }
    // Cost and label are filled in even when they are hidden, so only their visibility depends on
    // the flags.
    SafeSetActive(costObj, config.showCost);
    SafeSetActive(labelImage, config.showLabel);
    if (labelImage)
        labelImage.Get()->SetColor(config.labelColor);
}

void UICharacterCardView::SetState(State state)
{
    // The exchange stores the new state and returns the old one, so setting the same state again
    // doesn't restart the fade. A view that isn't active takes the new look at once.
    if (std::exchange(config.state, state) != state)
        ShowState(!IsActive());
}

// With `atOnce` there is no fade: a view that now shows another card mustn't fade from the last card's state.
void UICharacterCardView::ShowState(bool atOnce)
{
    const char* name = config.state == State::ACTIVE ? "CardCharacterActive" : "CardCharacterInactive";
    const Engine::ClipState* entry = animator ? animator.Get()->State(name) : nullptr;
    if (!entry)
        return;
    // Stopping comes first, so that a fade still running can't overwrite the sampled pose.
    animator.Get()->Stop();
    if (atOnce)
        entry->clip->Sample(animator.Get()->Object(), entry->Length());
    else
        animator.Get()->Play(name);
}

void UICharacterCardView::OnEnable()
{
    UICardView::OnEnable();
    // Catches up with a state that was set while the view was disabled.
    ShowState(true);
}

void UICharacterCardView::SetIcon(const std::string& spriteId)
{
    // Tower portraits are in an atlas of their own, and the sprite's name alone decides which
    // atlas is searched.
    const char* atlas = spriteId.find("card_tower") != std::string::npos ? "KrelAtlas_CardArt02" : "KrelAtlas_CardArt";
    const auto* sprites = KrelSpriteManager::Existing();
    if (!sprites || !icon)
        return;
    const auto sprite = sprites->GetSprite(atlas, spriteId);
    // The fallback changes only the picture: config.spritePath keeps the name that was asked for,
    // and SetModState compares that name.
    icon.Get()->SetSprite(sprite.IsSet() ? sprite : sprites->GetSprite(UNRELEASED_ICON));
}

void UICharacterCardView::SetFrame(const std::string& frameId)
{
    UICardView::SetFrame(frameId);
    // GetFrameIconForRarity adds 1 to the rarity, so rarity 3 gives "card_frame_04" and turns the
    // sheen on, while rarity 2 gives "card_frame_03" and turns it off.
    ToggleLegendaryLayout(frameId.ends_with("04"));
}

// Only shows or hides the sheen: the frames of all rarities have the same inner shape, so the portrait needn't move.
void UICharacterCardView::ToggleLegendaryLayout(bool on)
{
    SafeSetActive(sheenObject, on);
}

void UICharacterCardView::SetModState()
{
    const auto data = Tzor::Client::Gamedata::CurrentGamedata();
    // The config doesn't say whether a card is elite, so the card is found again by its icon.
    // Without gamedata the mark is hidden.
    const auto isShown = [this](const CardModel& card) { return card.isElite && card.icon == config.spritePath; };
    SafeSetActive(modContainer, data && std::ranges::any_of(data->cards.items, isShown));
}

} // namespace Krel::UI
