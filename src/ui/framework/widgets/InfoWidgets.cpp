/*
 * Fills small widgets that show a name with a value, a guild or a player. Data for the local
 * player is gathered from two services into a Config and then takes the same path as data for
 * anyone else, through SetInfo to the labels and the guild widget. The flag showsLocalUser
 * remembers which kind was shown last, so that an account update refreshes the widget just when it
 * shows the local player.
 */
#include "ui/framework/widgets/InfoWidgets.h"

#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Providers.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "model/player/User.h"
#include "ui/framework/images/GuildBadge.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"

static const Engine::ComponentClasses<UI::ToggleImageWidgetController, Krel::UI::NameValueViewController,
                                      Krel::UI::GuildInfoWidgetController, Krel::UI::UserInfoController>
    infoWidgetClasses;

static const Tzor::Client::Model::UserStat* LocalUserStat()
{
    const auto* provider = Tzor::Trevane::Services::ServiceLocator::Get<Tzor::Trevane::Services::IUserStatProvider>();
    // Null if there is no provider or the provider has no stats yet; callers must check.
    return provider ? provider->UserStat() : nullptr;
}

namespace UI {

void ToggleImageWidgetController::Toggle(bool active)
{
    // Needs both sprites for either state; if one is missing, the image stays as it is.
    if (image && activeSprite && inactiveSprite)
        image.Get()->SetSprite(active ? activeSprite : inactiveSprite);
}

} // namespace UI

namespace Krel::UI {

using ::UI::RichTextExtension;

void NameValueViewController::Init(std::string nameText, std::string valueText)
{
    RichTextExtension::Text(name, std::move(nameText));
    RichTextExtension::Text(value, std::move(valueText));
}

void GuildInfoWidgetController::Set(std::string_view name, std::string_view iconId)
{
    // Guild names go in as plain text, so that markup in them isn't applied.
    RichTextExtension::PlainText(guildName,
                                 name.empty() ? Tzor::Trevane::Localize("ID_STAT_NO_GUILD") : std::string(name));
    if (guildIcon)
        guildIcon.Get()->SetSprite(LoadGuildBadge(name.empty() ? "" : iconId.empty() ? "guild_icon_default" : iconId));
}

void UserInfoController::SetInfo(const Config& config)
{
    // Cleared first, so that a later account update doesn't replace this player with the local
    // one.
    showsLocalUser = false;
    RichTextExtension::PlainText(nickname, Tzor::Client::Model::GetDisplayName(config.nickname));
    RichTextExtension::Text(trophies, std::to_string(config.trophies));
    if (guildInfo)
        guildInfo.Get()->Set(config.guildName, config.guildIcon);
}

void UserInfoController::SetInfoForLocalUser()
{
    Config config;
    // The values follow the order of Config's fields; the nickname comes from the other service
    // below. Without stats the defaults of Config remain.
    if (const auto* stat = LocalUserStat())
        config = {{}, stat->guildName, stat->guildIcon, stat->trophies};
    // A missing user or nickname gives an empty name, which SetInfo still passes through
    // GetDisplayName.
    if (const auto* account = Tzor::Trevane::Services::ServiceLocator::Get<Tzor::Trevane::Services::IUserProvider>())
        config.nickname = account->User() ? account->User()->nickname.value_or("") : "";
    SetInfo(config);
    // Must come after SetInfo, which clears the flag.
    showsLocalUser = true;
}

void UserInfoController::ToggleTrophies(bool shown)
{
    // Icon and number are switched together, so that neither stands alone.
    SafeSetActive(trophyIcon, shown);
    SafeSetActive(trophies, shown);
}

void UserInfoController::OnCreate()
{
    Tzor::Trevane::GameEventsManager::Instance().RegisterWhileActive(
        Tzor::Trevane::GameEventsConstants::ACCOUNT_UPDATED, this, &UserInfoController::OnAccountUpdated);
}

void UserInfoController::OnAccountUpdated()
{
    if (showsLocalUser)
        SetInfoForLocalUser();
}

} // namespace Krel::UI
