/*
 * Declares the settings window, whose controls and button actions are bound by name from its
 * template. The sliders hold the player's choices while the window is open. Two fields remember
 * what has to be done on closing: activeGraphicsLevel is the level to compare with, and
 * optionsChanged tells whether volumes need saving.
 */
#pragma once
// Volumes, the graphics level, the platform's account, support and links. Changed volumes are heard at once. The
// window's close button saves them and applies the graphics level.

#include "canvas/controls/Slider.h"
#include "canvas/text/Label.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class SettingsPopupController : public WindowController
{
public:
    // It uses no window, so the text can be made from any address and hash.
    static std::string VersionText(std::string_view serverAddress, std::string_view gamedataHash);

    void Refresh() override;

    // The strings are the names the template uses, and some differ from the members: "signIn" sets
    // signInButton. The base's fields must be listed too, hence the call to its Fields.
    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("musicSlider", &SettingsPopupController::musicSlider);
        f("sfxSlider", &SettingsPopupController::sfxSlider);
        f("ambienceSlider", &SettingsPopupController::ambienceSlider);
        f("qualitySlider", &SettingsPopupController::qualitySlider);
        f("profileId", &SettingsPopupController::profileId);
        f("signInStatus", &SettingsPopupController::signInStatus);
        f("signIn", &SettingsPopupController::signInButton);
        f("signOut", &SettingsPopupController::signOutButton);
        f("versionInfo", &SettingsPopupController::versionInfo);
        f.Method("OnVolumeChanged", &SettingsPopupController::OnVolumeChanged);
        f.Method("Reset", &SettingsPopupController::Reset);
        f.Method("OnSignIn", &SettingsPopupController::OnSignIn);
        f.Method("OpenSupport", &SettingsPopupController::OpenSupport);
        f.Method("OpenLink", &SettingsPopupController::OpenLink);
        f.Method("OpenSocialPage", &SettingsPopupController::OpenSocialPage);
        f.Method("OpenMoreGames", &SettingsPopupController::OpenMoreGames);
        f.Method("OnClickCancel", &SettingsPopupController::OnClickCancel);
    }

private:
    void OnStart() override;
    void OnCreate() override;

    void OnVolumeChanged();
    void ShowGraphicsLevel();
    // The cast drops any fraction of the slider's value.
    int ChosenGraphicsLevel() const { return static_cast<int>(qualitySlider.Get()->Value()); }
    void Reset();
    void OnSignIn();
    void OpenSupport();
    void OpenLink(std::string page);
    void OpenSocialPage(std::string network);
    void OpenMoreGames();
    // In spite of its name, it keeps the changes and undoes nothing.
    void OnClickCancel();

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::Slider> musicSlider;
    Engine::Handle<Engine::Slider> sfxSlider;
    Engine::Handle<Engine::Slider> ambienceSlider;
    Engine::Handle<Engine::Slider> qualitySlider;
    Engine::Handle<Engine::Label> profileId;
    Engine::Handle<Engine::Label> signInStatus;
    Engine::Handle<Engine::SceneObject> signInButton;
    Engine::Handle<Engine::SceneObject> signOutButton;
    Engine::Handle<Engine::Label> versionInfo;

    // Reset and OnClickCancel also renew it, so it is the last level that needs no further
    // applying.
    int activeGraphicsLevel = 0; // where the slider was when the window opened
    // Set by OnVolumeChanged and cleared when OnClickCancel saves.
    bool optionsChanged = false;
};

} // namespace Krel::UI
