#pragma once
// The forms to found a guild and to change one. The client checks only the price and the lengths; the server checks the
// rest.

#include "ui/framework/controls/TextInputController.h"
#include "ui/framework/widgets/ArrowSelector.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

// The fields that both forms share. Templates use the piece `guild_form`.
class GuildForm : public Engine::Component
{
public:
    void Show(const Guilds::Model::Guild& guild, int mostTrophies);
    Guilds::Model::Guild Read() const; // the form's content, with the id and name of the shown guild

    void OnBrowseBadge();
    void OnBrowseLocation();

    template <class F> static void Fields(F& f)
    {
        f("badgeIcon", &GuildForm::badgeIcon);
        f("guildDescription", &GuildForm::guildDescription);
        f("guildType", &GuildForm::guildType);
        f("requiredTrophies", &GuildForm::requiredTrophies);
        f("guildLocation", &GuildForm::guildLocation);
        f.Method("OnBrowseBadge", &GuildForm::OnBrowseBadge);
        f.Method("OnBrowseLocation", &GuildForm::OnBrowseLocation);
    }

private:
    void SelectIcon(const std::string& badgeId);
    void SelectLocation(const std::string& regionId);

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::Image> badgeIcon;
    Engine::Handle<TextInputController> guildDescription;
    Engine::Handle<ArrowListSelectorController> guildType;
    Engine::Handle<ArrowNumberSelectorController> requiredTrophies;
    Engine::Handle<Engine::Label> guildLocation;

    Guilds::Model::Guild chosen;
};

// The form to found a guild. It is a panel of the page for players without a guild.
class GuildCreateController : public Engine::Component
{
public:
    void OnClickCreate();

    template <class F> static void Fields(F& f)
    {
        f("form", &GuildCreateController::form);
        f("guildName", &GuildCreateController::guildName);
        f("createButton", &GuildCreateController::createButton);
        f.Method("OnClickCreate", &GuildCreateController::OnClickCreate);
    }

private:
    void OnStart() override;
    void OnEnable() override;
    void SetCreateButtonState();

    Engine::Handle<GuildForm> form;
    Engine::Handle<TextInputController> guildName;
    Engine::Handle<Guilds::Button> createButton;
    ServerRequest request{this};
};

class GuildSettingsController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/Guilds/6.6.1_GuildSettings";

    void Init(const Guilds::Model::Guild& guild);
    void OnClickUpdate();

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("form", &GuildSettingsController::form);
        f("guildName", &GuildSettingsController::guildName);
        f.Method("OnClickUpdate", &GuildSettingsController::OnClickUpdate);
    }

private:
    Engine::Handle<GuildForm> form;
    Engine::Handle<Engine::Label> guildName;
    ServerRequest request{this};
};

} // namespace Krel::UI
