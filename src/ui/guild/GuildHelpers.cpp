/*
 * Small shared helpers for the guild screens. Some answer questions about the player, the hub and
 * the gamedata by reading the current state at each call, so nothing is cached here. The others
 * write names, numbers, badges and button states into parts of a template, and accept handles that
 * are empty.
 */
#include "ui/guild/GuildHelpers.h"

#include "canvas/text/Markup.h"
#include "chat/kit/text/TextWithEmoji.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/GuildAndChat.h"
#include "data/player/PlayerRecords.h"
#include "foundation/Constants.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/GuildService.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/images/GuildBadge.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/widgets/InfoWidgets.h"

namespace Krel::UI::Guilds {

using Tzor::Trevane::Localize;
using Tzor::Trevane::UI::ButtonState;

Tzor::Client::GuildService& Service()
{
    return Tzor::Client::ClientManager::Instance().Get<Tzor::Client::GuildService>();
}

Tzor::Trevane::GameEventsManager& Events()
{
    return Tzor::Trevane::GameEventsManager::Instance();
}

std::string TemplatePath(std::string_view name)
{
    return Constants::MAIN_HUB_GUILDS_DIR + std::string(name);
}

bool IsPlayer(std::string_view nickname)
{
    return LocalPlayer::User().nickname == nickname;
}

bool IsOfficer()
{
    const Model::GuildUserStatus status = LocalPlayer::Stat().guildUserStatus;
    return status == Model::GuildUserStatus::LEADER || status == Model::GuildUserStatus::CO_LEADER;
}

bool IsPageShown()
{
    // The guild page is the hub's CHAT tab. Without a hub it counts as not shown.
    const IMainHub* hub = IMainHub::Find();
    return hub && hub->GetCurrentTabType() == HubScreens::CHAT;
}

int ExperienceToNextLevel(int level)
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    // The requirement is stored with the level to be reached: for level 3 this reads the row of
    // level 4. Missing gamedata also gives -1, so -1 alone doesn't prove that the level is the
    // highest.
    const auto* next = gamedata ? Tzor::Client::Gamedata::FindGuildLevel(*gamedata, level + 1) : nullptr;
    return next ? next->expRequired : -1;
}

std::string TypeText(Model::GuildTypes type)
{
    // Each type other than OPEN is described as asking to join.
    return Localize(type == Model::GuildTypes::OPEN ? "ID_GUILD_TYPE_OPEN" : "ID_GUILD_TYPE_ASK_TO_JOIN");
}

std::string NameInRichText(std::string_view nickname)
{
    using Quib::UI::TextWithEmoji;
    // Escaping comes last, on the finished name, so that markup characters in a nickname appear as
    // text instead of formatting the label.
    return Engine::EscapeMarkup(TextWithEmoji::Tame(Model::GetDisplayName(nickname), TextWithEmoji::LONGEST_NAME));
}

void ShowName(const Engine::Handle<Engine::Label>& label, std::string_view nickname)
{
    ::UI::RichTextExtension::Text(label, NameInRichText(nickname));
}

void ShowNumber(const Engine::Handle<Engine::Label>& label, int64_t number)
{
    if (label)
        label.Get()->SetText(std::to_string(number));
}

void ShowBadge(const Engine::Handle<Engine::Image>& image, std::string_view badgeId)
{
    if (image)
        image.Get()->SetSprite(LoadGuildBadge(badgeId));
}

void SetAvailable(const Engine::Handle<Button>& button, bool available)
{
    if (button)
        button.Get()->SetState(available ? ButtonState::ACTIVE : ButtonState::DISABLED);
}

void SetAvailableButTappable(const Engine::Handle<Button>& button, bool available)
{
    // The state is set first and interactable after it, so the button looks disabled but still
    // takes taps whatever SetState does to that flag.
    SetAvailable(button, available);
    if (button)
        button.Get()->interactable = true;
}

void ShowMessage(std::string_view key)
{
    GlobalCalloutsController::ShowMessage(Localize(key));
}

} // namespace Krel::UI::Guilds
