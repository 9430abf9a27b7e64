/*
 * Fills the shared form from a guild, and turns what the player has entered back into a guild for
 * the server. Badge and region come from pickers and are kept in `chosen`; description, type and
 * trophies stay in their controls until Read collects them. Show has to run before Read: founding
 * calls it in OnStart with a nearly blank guild, settings in Init. Either request, once it
 * succeeds, broadcasts that the player's guild has changed.
 */
#include "ui/guild/joining/GuildForms.h"

#include "canvas/Image.h"
#include "data/guild/GuildTexts.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/Constants.h"
#include "foundation/text/Text.h"
#include "net/services/GuildService.h"
#include "ui/cards/CardTexts.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/GuildRights.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/guild/joining/GuildPickers.h"
#include "ui/store/upsell/UpsellPopupController.h"

namespace Krel::UI {

using Tzor::Client::Gamedata::ConstantWrapper;
using namespace Guilds;
using Tzor::Trevane::Localize;

namespace {

const Engine::ComponentClasses<GuildForm, GuildCreateController, GuildSettingsController> guildFormClasses;

constexpr int MOST_TROPHIES_IN_SETTINGS = 250000;

int CreateCost()
{
    return ConstantWrapper().GetGuildCreateCost();
}

bool CanPayForGuild()
{
    return LocalPlayer::Stat().softCurrency >= CreateCost();
}

} // namespace

void GuildForm::Show(const Model::Guild& guild, int mostTrophies)
{
    // Only id and name are taken over here; the two Select calls add icon and region and show them
    // as well.
    chosen = {.id = guild.id, .name = guild.name};
    SelectIcon(guild.icon);
    SelectLocation(guild.region);
    guildDescription.Get()->SetMaxText(ConstantWrapper().GetGuildDescriptionLength());
    guildDescription.Get()->SetCurrentText(guild.message);
    // Read casts the selected index to GuildTypes, so these texts must stand in the order of that
    // enum's values, counted from 0.
    guildType.Get()->Init({TypeText(Model::GuildTypes::OPEN), TypeText(Model::GuildTypes::ASK_TO_JOIN)},
                          TypeText(guild.guildType));
    requiredTrophies.Get()->Init(0, mostTrophies, 0);
    requiredTrophies.Get()->SetSelection(guild.minPoints);
}

Model::Guild GuildForm::Read() const
{
    Model::Guild guild = chosen;
    guild.message = guildDescription.Get()->GetCurrentText();
    guild.guildType = static_cast<Model::GuildTypes>(guildType.Get()->GetCurrentIndex());
    guild.minPoints = requiredTrophies.Get()->GetCurrentAmount();
    return guild;
}

void GuildForm::OnBrowseBadge()
{
    if (auto* picker = OpenWithRank<GuildBadgeSelectionController>(GuildUserStatus::CO_LEADER))
        picker->Init({this, &GuildForm::SelectIcon});
}

void GuildForm::OnBrowseLocation()
{
    if (auto* picker = OpenWithRank<GuildLocationSelectionController>(GuildUserStatus::CO_LEADER))
        picker->Init({this, &GuildForm::SelectLocation}, false);
}

void GuildForm::SelectIcon(const std::string& badgeId)
{
    chosen.icon = badgeId;
    ShowBadge(badgeIcon, badgeId);
}

void GuildForm::SelectLocation(const std::string& regionId)
{
    // The text is made from `chosen`, so the region has to be stored first.
    chosen.region = regionId;
    ::UI::RichTextExtension::Text(guildLocation, Model::GetLocalizedRegion(chosen));
}

void GuildCreateController::OnStart()
{
    guildName.Get()->SetMaxText(ConstantWrapper().GetGuildNameMaxLength());
    form.Get()->Show({.region = "INTL"}, ConstantWrapper().GetGuildMaxRequiredTrophies());
}

void GuildCreateController::OnEnable()
{
    Events().RegisterListener(Event::USER_STATS_UPDATED, {this, &GuildCreateController::SetCreateButtonState});
    // The event reports only later changes, so the button is also set up right away.
    SetCreateButtonState();
}

void GuildCreateController::SetCreateButtonState()
{
    using Style = MaterialPresetAnimation::MaterialStyles;
    if (Button* button = createButton.Get()) {
        button->SetText(Localize("ID_GUILD_CREATE_COST", {UICardUtility::PriceText(CreateCost())}));
        // The button stays usable even if the player can't pay, because a click then opens the
        // upsell popup. Only the style of the text shows the shortage.
        SetAvailable(createButton, true);
        button->SetTextMaterial(CanPayForGuild() ? Style::IDLE : Style::INVALID);
    }
}

void GuildCreateController::OnClickCreate()
{
    if (!CanPayForGuild()) {
        UpsellPopupController::Open(UpsellState::USE_OTHER_CURRENCY, true, CreateCost(),
                                    [self = Engine::Handle<GuildCreateController>(this)] {
                                        // The handle tells whether the form still exists when the
                                        // popup calls back. The balance is checked again, so a
                                        // player who is still short doesn't get the same popup
                                        // once more.
                                        if (self && CanPayForGuild())
                                            self.Get()->OnClickCreate();
                                    });
        return;
    }
    Model::Guild guild = form.Get()->Read();
    // Show was given no name, so the one from Read is empty until it is replaced here.
    guild.name = guildName.Get()->GetName();
    Service().CreateGuild(
        guild, request.Expect([](const auto&) { Events().BroadcastMessage(Event::ON_GUILD_PLAYER_GUILD_CHANGE); }));
}

void GuildSettingsController::Init(const Model::Guild& guild)
{
    ::UI::RichTextExtension::PlainText(guildName, guild.name);
    // The name is just a label in this window; Read returns the one that Show stored.
    form.Get()->Show(guild, MOST_TROPHIES_IN_SETTINGS);
}

void GuildSettingsController::OnClickUpdate()
{
    Service().UpdateGuild(form.Get()->Read(), request.Expect([this](const auto&) {
        Close();
        Events().BroadcastMessage(Event::ON_GUILD_PLAYER_GUILD_CHANGE);
    }));
}

} // namespace Krel::UI
