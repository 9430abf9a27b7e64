#pragma once
// The place for a store of secrets that the system guards. No platform has one yet: it keeps nothing and logs each
// call. Until then secrets lie in EncryptedPlayerPrefs.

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
