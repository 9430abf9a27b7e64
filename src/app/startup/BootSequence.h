#pragma once
// Leads from the first frame to the game: expansion file, splash, the first bundle and the title screen, consent,
// login, the other bundles, and KrelScreen::Open. Every later login leads to KrelScreen again. Lives on Core's object,
// and is the IGameMode through which the connection returns to the title or starts a battle.

#include "engine/scene/Singleton.h"
#include "net/neighbours/IGameMode.h"

namespace Engine {
class Camera;
}

namespace Tzor::Trevane {

class BootSequence : public Engine::Singleton<BootSequence>, public Client::IGameMode
{
public:
    static constexpr char INSTALLED_KEY[] = "installed"; // holds the last build that reached the title screen
    static constexpr char CONSENT_KEY[] = "Consent";
    static constexpr uint64_t REQUIRED_MIB = 10;

    // Called through messages: when the expansion file has been mounted, and when the content has been downloaded.
    void PlaySplashCoroutine();
    void LetsGo();

    template <class F> static void Fields(F& f)
    {
        f.Method("PlaySplashCoroutine", &BootSequence::PlaySplashCoroutine);
        f.Method("LetsGo", &BootSequence::LetsGo);
    }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

    Engine::Routine PlaySplash();
    Engine::Routine BeginSetup();
    bool HasRoomToRun() const;
    void CheckOfflineConsent();
    void StartGame();
    Engine::Routine CheckSubsystems();
    Engine::Routine DownloadBundles();
    void DownloadStart(const std::string& bundle);
    void DownloadProgress(const std::string& bundle, float progress);
    void DownloadEnd(const std::string& bundle);

    void ReturnToTitle(std::function<void()> logIn) override;
    void OnClientDataDownloaded() override;
    void EndTutorial() override;
    void StartBattle(const Client::Model::KrelData& record) override;
    bool HasConsent() const override { return hasGivenConsent; }

    Engine::Handle<Engine::Camera> cacheCamera; // null except in the first run of a build
    Engine::RoutineHandle splash;
    Engine::RoutineHandle checking;
    bool hasBegun = false;
    bool hasGivenConsent = false; // whether the player has consented in this run
    bool downloadInProgress = false;
    float visualProgress = 0; // the share of the current download that the bar shows
};

} // namespace Tzor::Trevane
