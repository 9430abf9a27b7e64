#pragma once
// Helpers that all screens of guilds share: facts about the player and their guild, and texts, badges and buttons.

#include "data/guild/CurrentGuild.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "ui/framework/controls/ButtonBaseController.h"

namespace Engine {
class Image;
}

namespace Tzor::Client {
class GuildService;
}

namespace Krel::UI::Guilds {

namespace Model = Tzor::Client::Model;
using GuildPtr = std::shared_ptr<Model::Guild>;
using Event = Tzor::Trevane::GameEventsConstants;
using Button = Tzor::Trevane::UI::ButtonBaseController;

Tzor::Client::GuildService& Service(); // each login makes a new one, so keep no reference to it
Tzor::Trevane::GameEventsManager& Events();
std::string TemplatePath(std::string_view name); // the path of a template of the guilds' screens

bool IsPlayer(std::string_view nickname);
bool IsOfficer(); // whether the player leads or co-leads their guild
bool IsPageShown();

// The experience that a guild of this level needs for the next one. -1 at the highest level.
int ExperienceToNextLevel(int level);
std::string TypeText(Model::GuildTypes type);
std::string NameInRichText(std::string_view nickname);

// These do nothing if the template lacks the label, image or button.
void ShowName(const Engine::Handle<Engine::Label>& label, std::string_view nickname);
void ShowNumber(const Engine::Handle<Engine::Label>& label, int64_t number);
void ShowBadge(const Engine::Handle<Engine::Image>& image, std::string_view badgeId);
void SetAvailable(const Engine::Handle<Button>& button, bool available);
void SetAvailableButTappable(const Engine::Handle<Button>& button, bool available); // if not, a tap can explain why

void ShowMessage(std::string_view key); // floats over the middle of the screen

} // namespace Krel::UI::Guilds
