#pragma once
// For secrets that the phone's system keeps safe. No platform offers that yet, so this class keeps nothing and logs
// each call. The game keeps its secrets in EncryptedPlayerPrefs.

#include "engine/Log.h"
#include "engine/scene/Singleton.h"
#include "engine/scene/World.h"

class KeyManager_Android : public Engine::Component
{
};

class KeyManager : public Engine::Singleton<KeyManager>
{
public:
    static void Initialize()
    {
        if (Engine::SceneObject* client = Engine::World::Instance().Find("ClientManager"))
            client->Add<KeyManager_Android>();
    }

    bool SetKey(std::string_view /*id*/, std::string_view /*data*/)
    {
        NoteUse();
        return false;
    }

    std::string GetKey(std::string_view /*id*/)
    {
        NoteUse();
        return {};
    }

    void DeleteKey(std::string_view /*id*/) { NoteUse(); }

private:
    static void NoteUse() { Engine::LogInfo("TODO"); }
};
