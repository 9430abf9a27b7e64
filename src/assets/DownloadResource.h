#pragma once
// For a platform that fetches bundles only when they are needed: a component derived from this one becomes the
// AssetManager's DownloadResourceManager.

#include "engine/scene/Component.h"

#include <map>
#include <string>

namespace Tzor {

class DownloadResource : public Engine::Component
{
public:
    enum class DLCType
    {
        DLC_None,
        DLC_Preload,
        DLC_OnDemand,
    };

    struct ResourceRequest
    {
        float progress = 0;
    };

    Engine::Listeners<const std::string&> OnDownloadStart;
    Engine::Listeners<const std::string&, float> OnDownloadUpdate; // progress from 0 to 1
    Engine::Listeners<const std::string&> OnDownloadEnd;

    virtual void RequestResource(const std::string& bundle) = 0;
    virtual void ReleaseRequest(const std::string& bundle) = 0;
    virtual bool IsRequestComplete(const std::string& bundle) = 0;
    virtual bool IsDownloadEnabled() const = 0;

protected:
    virtual void RaiseDownloadStart(const std::string& bundle) { OnDownloadStart.Call(bundle); }
    virtual void RaiseDownloadUpdate(const std::string& bundle, float done) { OnDownloadUpdate.Call(bundle, done); }
    virtual void RaiseDownloadEnd(const std::string& bundle) { OnDownloadEnd.Call(bundle); }

    std::map<std::string, ResourceRequest> requestDictionary; // by bundle
};

} // namespace Tzor
