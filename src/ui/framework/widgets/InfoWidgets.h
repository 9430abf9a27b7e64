#pragma once
// Small widgets that show one value. Each skips the parts that its template lacks.

#include "canvas/Image.h"
#include "canvas/text/Label.h"

namespace UI {

// Shows one of two sprites. Does nothing unless it has both.
class ToggleImageWidgetController : public Engine::Component
{
public:
    void Toggle(bool active);

    template <class F> static void Fields(F& f)
    {
        f("image", &ToggleImageWidgetController::image);
        f("activeSprite", &ToggleImageWidgetController::activeSprite);
        f("inactiveSprite", &ToggleImageWidgetController::inactiveSprite);
    }

private:
    Engine::Handle<Engine::Image> image;
    Engine::AssetRef<Engine::Sprite> activeSprite;
    Engine::AssetRef<Engine::Sprite> inactiveSprite;
};

} // namespace UI

namespace Krel::UI {

// A name and its value, as a row of a table.
class NameValueViewController : public Engine::Component
{
public:
    void Init(std::string nameText, std::string valueText);
    void Init(std::string nameText, int number) { Init(std::move(nameText), std::to_string(number)); }

    template <class F> static void Fields(F& f)
    {
        f("nameLabel", &NameValueViewController::name);
        f("valueLabel", &NameValueViewController::value);
    }

private:
    Engine::Handle<Engine::Label> name;
    Engine::Handle<Engine::Label> value;
};

// A guild's badge and name.
class GuildInfoWidgetController : public Engine::Component
{
public:
    void Set(std::string_view name, std::string_view iconId); // an empty name stands for no guild

    template <class F> static void Fields(F& f)
    {
        f("guildIcon", &GuildInfoWidgetController::guildIcon);
        f("guildName", &GuildInfoWidgetController::guildName);
    }

private:
    Engine::Handle<Engine::Image> guildIcon;
    Engine::Handle<Engine::Label> guildName;
};

// A player's name, guild and trophies. While it shows the local player, it follows the changes of the account.
class UserInfoController : public Engine::Component
{
public:
    struct Config
    {
        std::string nickname;
        std::string guildName;
        std::string guildIcon;
        int trophies = 0;
    };

    void Init(const Config& config) { SetInfo(config); }
    void SetInfo(const Config& config);
    void SetInfoForLocalUser();
    void ToggleTrophies(bool shown);

    template <class F> static void Fields(F& f)
    {
        f("nickname", &UserInfoController::nickname);
        f("trophies", &UserInfoController::trophies);
        f("trophyIcon", &UserInfoController::trophyIcon);
        f("guildInfo", &UserInfoController::guildInfo);
    }

private:
    void OnCreate() override;
    void OnAccountUpdated();

    Engine::Handle<Engine::Label> nickname;
    Engine::Handle<Engine::Label> trophies;
    Engine::Handle<Engine::SceneObject> trophyIcon;
    Engine::Handle<GuildInfoWidgetController> guildInfo;
    bool showsLocalUser = false;
};

} // namespace Krel::UI
