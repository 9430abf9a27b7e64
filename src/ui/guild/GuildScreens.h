#pragma once
// What all screens of guilds share: their words for the model, and the questions that they ask of the player.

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

Tzor::Client::GuildService& Service(); // not to be kept
Tzor::Trevane::GameEventsManager& Events();
std::string TemplatePath(std::string_view name); // among those of guilds

bool IsPlayer(std::string_view nickname);
bool IsOfficer(); // the player leads or co-leads their guild
bool IsPageShown();

// What a guild of this level needs for the next; -1 if there is none.
int ExperienceToNextLevel(int level);
std::string TypeText(Model::GuildTypes type);
std::string NameInRichText(std::string_view nickname);

// These do nothing for what a template lacks.
void ShowName(const Engine::Handle<Engine::Label>& label, std::string_view nickname);
void ShowNumber(const Engine::Handle<Engine::Label>& label, int64_t number);
void ShowBadge(const Engine::Handle<Engine::Image>& image, std::string_view badgeId);
void SetAvailable(const Engine::Handle<Button>& button, bool available);
void SetAvailableButTappable(const Engine::Handle<Button>& button, bool available); // for a tap that explains why not

void ShowMessage(std::string_view key); // floats over the middle of the screen

} // namespace Krel::UI::Guilds
