/*
 * Connects the settings window to the audio, the graphics level, the platform's account and the
 * external links. OnStart copies the present state into the controls without setting off their
 * callbacks. Volumes go straight to the audio and are only marked as changed, while the graphics
 * level stays in its slider. OnClickCancel then compares, applies and saves. Refresh redraws the
 * account part, after a sign-in or sign-out and whenever the account is updated.
 */
#include "ui/hub/settings/SettingsPopupController.h"

#include "audio/AudioManager.h"
#include "data/player/SettingsManager.h"
#include "engine/Port.h"
#include "engine/device/Preferences.h"
#include "engine/ports/GamePlatform.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/AnalyticsNames.h"
#include "foundation/Constants.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "net/client/BuildInfo.h"
#include "net/client/ClientManager.h"
#include "net/telemetry/TelemetryManager.h"
#include "phone/AuthenticationManager.h"
#include "render/profiles/PlayerGFXLevel.h"
#include "render/profiles/RenderProfileManager.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/hub/ExternalLinks.h"
#include "ui/hub/SupportAndRating.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Localize;

namespace {

const Engine::ComponentClasses<SettingsPopupController> settingsPopupClass;

// The first of these texts that is found in the server's address determines the environment's tag.
constexpr std::pair<std::string_view, std::string_view> ENVIRONMENT_TAGS[] = {
    {"staging", "STG"}, {"dev-02", "DEV2"}, {"dev-01", "DEV1"}, {"blue", "BL"}, {"green", "GR"}};

// While this flag is set, the game doesn't sign the player in by itself.
void RememberSignOut(bool signedOut)
{
    // The flag is stored as an integer: 1 after a sign-out, 0 once the player asks to sign in.
    Engine::Preferences::Instance().SetInt(Constants::GPG_USER_SIGN_OUT_VALUE_KEY, signedOut);
}

void ReportSignIn(const std::string& detail)
{
    using Tzor::Client::TelemetryManager;
    TelemetryManager::Instance().ReportDebugEvent(TelemetryManager::TELEMETRY_DEBUG_GPG, "SettingsPopupController",
                                                  "OnSignIn_Android", detail);
}

} // namespace

std::string SettingsPopupController::VersionText(std::string_view serverAddress, std::string_view gamedataHash)
{
    constexpr size_t HASH_DIGITS = 7;
    // An address that matches no row gets no tag, and the version then starts with the CL.
    const auto* environment = std::ranges::find_if(
        ENVIRONMENT_TAGS, [&](const auto& row) { return serverAddress.find(row.first) != std::string_view::npos; });
    // The hash is cut to its last seven characters: "0123456789ab" becomes "56789ab". The minimum
    // keeps the unsigned subtraction from wrapping, so a shorter or empty hash is shown whole.
    return fmt::format("Version: {}{}.GD{}", environment == std::end(ENVIRONMENT_TAGS) ? "" : environment->second,
                       Tzor::Client::BuildInfo::CL,
                       gamedataHash.substr(gamedataHash.size() - std::min(gamedataHash.size(), HASH_DIGITS)));
}

void SettingsPopupController::OnStart()
{
    const AudioManager& audio = AudioManager::Instance();
    // The values are set silently, since a callback here would run OnVolumeChanged while the other
    // sliders aren't filled in yet, and would write their values into the options.
    musicSlider.Get()->SetValueSilently(audio.GetVolume(AudioType::MUSIC));
    sfxSlider.Get()->SetValueSilently(audio.GetVolume(AudioType::SFX));
    ambienceSlider.Get()->SetValueSilently(audio.GetVolume(AudioType::AMBIENCE));

    PlayerGFXLevel::Load();
    // Levels count from 0, so the last one is the number of levels minus one. The range is set
    // before ShowGraphicsLevel places the slider in it.
    qualitySlider.Get()->SetRange(0, PlayerGFXLevel::NumPlayerGFXLevelSettings - 1);
    ShowGraphicsLevel();

    auto& client = Tzor::Client::ClientManager::Instance();
    const auto& gamedata = client.Session().gamedata;
    // The game data may not be there yet. The version then ends in an empty hash.
    versionInfo.Get()->SetPlainText(VersionText(client.GetURI(), gamedata ? gamedata->hash : ""));
    Refresh();
    WindowController::OnStart();
}

void SettingsPopupController::OnCreate()
{
    GameEventsManager::Instance().RegisterWhileActive(GameEventsConstants::ACCOUNT_UPDATED, this,
                                                      &SettingsPopupController::Refresh);
}

void SettingsPopupController::Refresh()
{
    const bool signedIn = Engine::Port<Engine::GamePlatform>::Get().IsSignedIn();
    profileId.Get()->SetPlainText(LocalPlayer::User().nickname.value_or(""));
    SafeSetActive(signInButton, !signedIn);
    SafeSetActive(signOutButton, signedIn);
    signInStatus.Get()->SetText(
        Localize(signedIn ? "ID_UI_SETTINGS_GOOGLE_SIGNED_IN" : "ID_UI_SETTINGS_GOOGLE_SIGNED_OUT"));
}

void SettingsPopupController::OnVolumeChanged()
{
    // All three volumes are read whichever slider moved, so Reset can use one call for all of
    // them.
    auto& options = SettingsManager::Instance().settings.options;
    options.musicVol = musicSlider.Get()->Value();
    options.sfxVol = sfxSlider.Get()->Value();
    options.ambienceVol = ambienceSlider.Get()->Value();
    AudioManager::Instance().SetVolumes(options);
    optionsChanged = true;
}

// If the render profile is none of the levels, the slider shows the nearest. The profile stays until the slider is
// moved.
void SettingsPopupController::ShowGraphicsLevel()
{
    qualitySlider.Get()->SetValueSilently(static_cast<float>(PlayerGFXLevel::CurrentPlayerGFXLevel()));
    // The level is read back from the slider, not from the profile, so OnClickCancel compares like
    // with like and sees a change only if the slider was moved.
    activeGraphicsLevel = ChosenGraphicsLevel();
}

void SettingsPopupController::Reset()
{
    // The sliders change silently, and the single call to OnVolumeChanged below then applies full
    // volume to all of them and marks the options for saving.
    for (const auto& slider : {musicSlider, sfxSlider, ambienceSlider})
        slider.Get()->SetValueSilently(1);
    OnVolumeChanged();
    if (RenderProfileManager* profiles = RenderProfileManager::Existing())
        profiles->ResetToServerProfile();
    PlayerGFXLevel::Reset();
    // This must follow both resets. It also renews activeGraphicsLevel, so closing the window
    // doesn't apply the level a second time.
    ShowGraphicsLevel();
}

void SettingsPopupController::OnSignIn()
{
    AuthenticationManager* authentication = AuthenticationManager::Existing();
    // A second tap while an attempt is running is ignored.
    if (!authentication || authentication->AuthState() == AuthenticationManager::AuthenticationState::AUTHENTICATING)
        return;
    // One method serves both directions: a signed-in player is signed out here, and the rest of
    // the method handles signing in.
    if (Engine::Port<Engine::GamePlatform>::Get().IsSignedIn()) {
        Engine::Port<Engine::GamePlatform>::Get().SignOut();
        RememberSignOut(true);
        ReportSignIn("Logout");
        Refresh();
        return;
    }
    // The flag is cleared before the attempt, so it stays cleared even if the attempt fails.
    RememberSignOut(false);
    ReportSignIn("Starting Authenticate");
    // The answer may come after the window is closed. The result is reported in any case, but the
    // refresh and the failure message need the window.
    const auto onAnswer = [popup = Engine::Handle(this)](bool signedIn) {
        ReportSignIn(fmt::format("Authenticate with result {}", signedIn ? "True" : "False"));
        if (!popup)
            return;
        popup.Get()->Refresh();
        if (!Engine::Port<Engine::GamePlatform>::Get().IsSignedIn())
            GlobalCalloutsController::ShowMessage(Localize("ID_SETTINGS_SIGN_IN_FAILED"));
    };
    authentication->Authenticate(onAnswer, true);
}

void SettingsPopupController::OpenSupport()
{
    Krel::OpenSupport();
}

void SettingsPopupController::OpenLink(std::string page)
{
    ExternalLinks::Open(page);
}

void SettingsPopupController::OpenSocialPage(std::string network)
{
    ExternalLinks::OpenSocialPage(network);
}

void SettingsPopupController::OpenMoreGames()
{
    ExternalLinks::OpenMoreGames(Constants::ANALYTICS_VALUE_SETTINGS_MENU);
}

void SettingsPopupController::OnClickCancel()
{
    // The exchange stores the new level and returns the old one. With 1 at opening and the slider
    // now at 2, it compares 2 with 1, stores 2 and applies it.
    if (ChosenGraphicsLevel() != std::exchange(activeGraphicsLevel, ChosenGraphicsLevel())) {
        PlayerGFXLevel::SetCurrentPlayerGFXLevel(activeGraphicsLevel);
        PlayerGFXLevel::Apply();
    }
    // Saving happens once here, and not for each movement of a slider.
    if (std::exchange(optionsChanged, false))
        SettingsManager::Instance().SaveOptions();
    Close();
}

} // namespace Krel::UI
