/*
 * Draws the start menu, in which a developer picks a server and settings and then boots the game.
 * OnStart loads stored choices into the menu and into global flags, and registers OnGui, which
 * draws the name field and then the page that `view` points to. Buttons change the flags at once,
 * and several also store them in Preferences. The methods that start a mode set its flags and end
 * in StartGame, which passes on the server's address and the locale before it boots the game.
 */
#include "devmenu/SelectorMenu.h"

#include "app/Game.h"
#include "app/startup/KrelScreen.h"
#include "arena/animation/KrelKeyframeManager.h"
#include "devmenu/DeveloperGui.h"
#include "devmenu/Overlays.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Setup.h"
#include "foundation/log/DebugChannels.h"
#include "fx/FXManager.h"
#include "net/client/BuildInfo.h"
#include "render/profiles/RenderProfileManager.h"

#include <imgui.h>

using Engine::Preferences;
using Tzor::Client::Servers;

namespace {

const Engine::ComponentClasses<SelectorMenu> selectorMenuClass;

constexpr float BUTTON_HEIGHT_MOD = 0.06f; // shares of the screen
constexpr float BUTTON_WIDTH_MOD = 0.3f;
// The order must match SelectedServer and the list in GetServerURI, as DrawServers turns the index
// into the enum. server_pref stores the same number, so a new order would change the meaning of
// stored choices.
constexpr const char* SERVER_NAMES[] = {"DEV_1", "DEV_2", "STAGING", "LOCAL", "PROD"};
const ImVec4 CHOSEN(0.2f, 0.55f, 0.25f, 1);

float RowHeight()
{
    return Engine::Screen::Height() * BUTTON_HEIGHT_MOD;
}

// The width is a share of the screen, the height counts rows.
bool MenuButton(const std::string& label, bool isGreen = false, float width = BUTTON_WIDTH_MOD, float rows = 1)
{
    for (const ImGuiCol state : {ImGuiCol_Button, ImGuiCol_ButtonHovered})
        ImGui::PushStyleColor(state, isGreen ? CHOSEN : ImVec4(0.25f, 0.25f, 0.28f, 1));
    const bool isPressed = ImGui::Button(label.c_str(), {Engine::Screen::Width() * width, RowHeight() * rows});
    ImGui::PopStyleColor(2);
    return isPressed;
}

// Centres the next row of controls. `width` is the share of the screen that all controls take together, without gaps.
void CenterRow(int controls, float width)
{
    // Three controls of 0.3 on 1000 pixels with a spacing of 8 leave 100 - 16 = 84 pixels, so the
    // row starts at 42.
    const float gaps = static_cast<float>(controls - 1) * ImGui::GetStyle().ItemSpacing.x;
    ImGui::SetCursorPosX((Engine::Screen::Width() * (1 - width) - gaps) / 2);
}

// Draws a text field below its label. Returns whether the text was changed.
bool MenuField(const char* label, std::string& text, float width)
{
    // The zeroed buffer and the limit of 255 bytes keep the text terminated, since copy adds no
    // zero. A longer text is cut in the field, but `text` itself changes only on an edit.
    std::array<char, 256> buffer{};
    text.copy(buffer.data(), buffer.size() - 1);
    ImGui::TextUnformatted(label);
    ImGui::SetNextItemWidth(Engine::Screen::Width() * width);
    if (!ImGui::InputText(fmt::format("##{}", label).c_str(), buffer.data(), buffer.size()))
        return false;
    text = buffer.data();
    return true;
}

void Remember(const char* key, int value)
{
    Preferences::Instance().SetInt(key, value);
}

} // namespace

std::string SelectorMenu::GetServerURI(SelectedServer server)
{
    // Built anew at each call, because the local address and the production environment can change
    // while the menu runs.
    const std::string addresses[] = {Servers::DEV_1, Servers::DEV_2, Servers::STAGING, Servers::LOCAL,
                                     GetProductionServerURI()};
    // A stored number may lie outside the enum. As size_t, -1 becomes huge, so one comparison
    // covers both ends.
    const auto index = static_cast<size_t>(server);
    return index < std::size(addresses) ? addresses[index] : "";
}

std::string SelectorMenu::GetProductionServerURI()
{
    if (Setup::isPointingToGreenEnv)
        return Setup::inactiveEnvironment ? Servers::PRODUCTION_GREEN_INACTIVE : Servers::PRODUCTION_GREEN;
    return Setup::inactiveEnvironment ? Servers::PRODUCTION_BLUE_INACTIVE : Servers::PRODUCTION_BLUE;
}

void SelectorMenu::ToggleInactive()
{
    // The key's presence is the setting; the 1 stored under it isn't looked at.
    Setup::inactiveEnvironment = !Preferences::Instance().HasKey("inactive_env_pref");
    if (Setup::inactiveEnvironment)
        Preferences::Instance().SetInt("inactive_env_pref", 1);
    else
        Preferences::Instance().DeleteKey("inactive_env_pref");
}

// Clears what is stored, not what is in memory: the name, the chosen server and the flags of Setup
// stay as they are.
void SelectorMenu::DeleteData()
{
    Preferences::Instance().DeleteAll();
}

// The environment and the local address are missing here because their controls store them when
// they change.
void SelectorMenu::SaveCurrentSelections() const
{
    Preferences& preferences = Preferences::Instance();
    preferences.SetString("debug_user", username);
    preferences.SetInt("server_pref", static_cast<int>(currentServer));
    preferences.SetInt("fte_enabled_pref", Setup::FTEEnabled);
    Remember("reconnect_pref", Setup::ReconnectMatch);
}

// Address and locale are set before Boot, so that the game starts with them. FPSDisplay and
// KrelDebugManager end up on one object, because Object leads from the first component back to its
// owner.
void SelectorMenu::StartGame()
{
    Tzor::Client::ClientManager::Instance().addresses.chosenServer = GetServerURI(currentServer);
    if (!Setup::DebugLocale.empty())
        Krel::LocalizationManager::Instance().Initialize(Setup::DebugLocale);
    Engine::World::Instance().Create("Overlays").Add<FPSDisplay>().Object().Add<KrelDebugManager>();
    Tzor::Trevane::Game::Instance().Boot();
}

void SelectorMenu::StartKrel()
{
    Setup::fromMenu = Setup::LoadKrel = true;
    Setup::LoadPrototypeOnStart = false;
    StartGame();
}

void SelectorMenu::StartPrototype()
{
    Setup::LoadPrototypeOnStart = true;
    StartGame();
}

void SelectorMenu::StartBattleSim()
{
    Setup::OfflineMode = Setup::LoadBattleSim = true;
    StartGame();
}

void SelectorMenu::StartDemo()
{
    Setup::OfflineMode = true;
    StartGame();
}

void SelectorMenu::StartAutomation()
{
    DeleteData();
    Setup::LoadAutomation = true;
    StartGame();
}

void SelectorMenu::StartQuickStart()
{
    // Switched off in memory alone; the stored fte_enabled_pref stays as it is.
    Setup::FTEEnabled = false;
    Setup::LoadQuickStart = true;
    StartGame();
}

void SelectorMenu::OnStart()
{
    const Preferences& preferences = Preferences::Instance();
    Setup::fromSelector = true;
    Tzor::Debug::Initialize();
    Tzor::Debug::editorShowDebug = true;
    username = preferences.GetString("debug_user");
    // Without a stored value the flag keeps its present state; a stored number other than 1 means
    // off.
    Setup::FTEEnabled = preferences.GetInt("fte_enabled_pref", Setup::FTEEnabled) == 1;
    // Until a developer types another, the local address is the one that the program was started with.
    std::string started = Tzor::Client::ClientManager::Instance().addresses.contentNetwork;
    // Drops the last character, so the address must not be empty.
    started.pop_back();
    Servers::LOCAL = preferences.GetString("local_host_pref", started);
    RenderProfileManager::gfxQualitySetting = RenderProfileManager::GFXQualitySetting::SERVER;
    currentServer = static_cast<SelectedServer>(preferences.GetInt("server_pref"));
    // This can set the flag but not clear it, so an inactive environment chosen before the menu
    // opens stays chosen.
    Setup::inactiveEnvironment |= preferences.HasKey("inactive_env_pref");
    Setup::isPointingToGreenEnv = preferences.GetInt("env_pref", Setup::isPointingToGreenEnv) == 1;
    DeveloperGui::Instance().passes.Add({this, &SelectorMenu::OnGui});
}

// Covers the whole screen with one black window. `view` is called once per pass, so a page chosen
// during that call appears with the next frame.
void SelectorMenu::OnGui()
{
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize(ImGui::GetIO().DisplaySize);
    ImGui::PushStyleColor(ImGuiCol_WindowBg, ImVec4(0, 0, 0, 1));
    ImGui::Begin("Start", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove);
    DeveloperGui::DebugFontUpdate();
    // This replaces the text size that DebugFontUpdate has just set; its scroll bar and thumb
    // sizes remain. On a height of 1000 the text gets 18 pixels.
    DeveloperGui::SetFontSize(RowHeight() * 0.3f);
    ImGui::Dummy({0, RowHeight()});
    MenuField("Your Nick Name:", username, 0.65f);
    ImGui::NewLine();
    (this->*view)();
    ImGui::End();
    ImGui::PopStyleColor();
}

void SelectorMenu::DrawMain()
{
    CenterRow(2, 2 * BUTTON_WIDTH_MOD);
    if (MenuButton("DEL\nData"))
        DeleteData();
    ImGui::SameLine();
    if (MenuButton("FTE", Setup::FTEEnabled))
        Remember("fte_enabled_pref", Setup::FTEEnabled = !Setup::FTEEnabled);
    DrawServers();
    ImGui::NewLine();
    CenterRow(1, 2 * BUTTON_WIDTH_MOD);
    if (MenuButton("KREL", true, 2 * BUTTON_WIDTH_MOD, 2)) {
        SaveCurrentSelections();
        CallAfter(0, &SelectorMenu::StartKrel); // not while the menu is still being drawn
    }
    ImGui::NewLine();
    DrawSwitches();
    const std::string locale =
        Setup::DebugLocale.empty() ? Krel::LocalizationManager::Instance().Locale() : Setup::DebugLocale;
    CenterRow(2, 0.7f);
    if (MenuButton("LANGUAGE : " + locale, false, 0.35f))
        view = &SelectorMenu::DrawLanguages;
    ImGui::SameLine();
    if (MenuButton("LOG CHANNELS", false, 0.35f))
        view = &SelectorMenu::DrawLogChannels;
    ImGui::NewLine();
    DrawLocalAddress();
    ImGui::NewLine();
    ImGui::TextUnformatted(
        fmt::format("CL {}\nSELECTED SERVER URI\n{}", Tzor::Client::BuildInfo::CL, GetServerURI(currentServer))
            .c_str());
}

void SelectorMenu::DrawServers()
{
    // Rows have three places. The five servers fill the first five and the pair of environment
    // buttons the sixth, so the second row is centred for three as well.
    for (int i = 0; i < static_cast<int>(std::size(SERVER_NAMES)); ++i) {
        if (i % 3 != 0)
            ImGui::SameLine();
        else
            CenterRow(3, 3 * BUTTON_WIDTH_MOD);
        if (MenuButton(SERVER_NAMES[i], currentServer == SelectedServer(i))) {
            currentServer = SelectedServer(i);
            Remember("server_pref", i);
        }
    }
    ImGui::SameLine();
    ImGui::BeginGroup();
    for (const bool isGreen : {false, true}) {
        // The environment matters to PROD's address alone, so no X shows while another server is
        // chosen.
        const bool isMarked = currentServer == SelectedServer::PROD && Setup::isPointingToGreenEnv == isGreen;
        ImGui::PushStyleColor(ImGuiCol_Text, isGreen ? ImVec4(0.4f, 1, 0.4f, 1) : ImVec4(0.4f, 0.6f, 1, 1));
        // ImGui takes the id from ### onwards. Both buttons can read "[ ]" at once, so their ids
        // must differ, and they stay the same when the X appears.
        if (MenuButton(fmt::format("[{}]###environment{}", isMarked ? "X" : " ", isGreen), false, BUTTON_WIDTH_MOD,
                       0.47f))
            Preferences::Instance().SetInt("env_pref", Setup::isPointingToGreenEnv = isGreen);
        ImGui::PopStyleColor();
    }
    ImGui::EndGroup();
    CenterRow(1, BUTTON_WIDTH_MOD);
    if (MenuButton(fmt::format("INACTIVE[{}]", Setup::inactiveEnvironment ? "X" : " ")))
        ToggleInactive();
}

void SelectorMenu::DrawSwitches()
{
    const std::pair<const char*, bool*> switches[] = {
        {"AutoReconnect\n", &Krel::KrelScreen::AutoConnect},
        {"Force skinned\n mesh: ", &Krel::KrelKeyframeManager::forceSkinnedOnly},
        {"Use Pooling:\n", &FXManager::usePooling}};
    CenterRow(3, 3 * BUTTON_WIDTH_MOD);
    // XOR flips a flag in the frame in which its button is pressed. The pointers lead to the
    // variables themselves, and the menu doesn't store these three.
    for (const auto& [text, flag] : switches) {
        *flag ^= MenuButton(fmt::format("{}{}", text, *flag ? "True" : "False"));
        ImGui::SameLine();
    }
    ImGui::NewLine();
}

void SelectorMenu::DrawLanguages()
{
    // While DebugLocale is empty, no language is marked. The choice isn't stored here and is
    // applied in StartGame.
    for (const std::string_view code : Krel::LocalizationManager::SUPPORTED)
        if (MenuButton(std::string(code), code == Setup::DebugLocale, 0.95f))
            Setup::DebugLocale = code;
    DrawBack();
}

void SelectorMenu::DrawLogChannels()
{
    using namespace Tzor::Trevane;
    // isOn is read before the button is drawn, so the channel and its preference both change to
    // the same new state, !isOn.
    for (const auto& channel : EnumNames(DebugChannel()))
        if (const bool isOn = DebugChannelManager::ChannelEnabled(channel.value);
            MenuButton(std::string(channel.name), isOn, 0.95f)) {
            (isOn ? DebugChannelManager::DisableChannel : DebugChannelManager::EnableChannel)(channel.value);
            DebugChannelUtility::SetChannelPref(DebugChannel(channel.value), !isOn);
        }
    DrawBack();
}

void SelectorMenu::DrawBack()
{
    ImGui::NewLine();
    if (DeveloperGui::DrawButton("BACK", DebugVector::WidthButton()))
        view = &SelectorMenu::DrawMain;
}

void SelectorMenu::DrawLocalAddress()
{
    const std::string before = Servers::LOCAL;
    MenuField("Local Address", Servers::LOCAL, 0.8f);
    ImGui::SameLine();
    if (ImGui::Button("X"))
        Servers::ResetLocalAddress();
    // Covers typing as well as the X button, and stores the address with each edit.
    if (Servers::LOCAL != before)
        Preferences::Instance().SetString("local_host_pref", Servers::LOCAL);
}
