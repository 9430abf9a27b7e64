#pragma once
// Services of the phone and of third parties, which the game uses without knowing who provides them. Each is an
// interface with a provider for desktops, in engine/ports/ or, if it uses the records of another folder, in that
// folder:
//
//     class Scanner
//     {
//     public:
//         virtual ~Scanner() = default;
//         virtual void Scan(std::function<void(std::optional<std::string> code)> done) = 0;
//         static std::unique_ptr<Scanner> Desktop();
//     };
//
//     Port<Scanner>::Get().Scan(...);
//
// Every provider answers each call exactly once, on the main thread, even if the service isn't available: start-up
// waits for some of the answers.

#include <memory>
#include <utility>

namespace Engine {

template <class Service> class Port
{
public:
    // The provider that was passed to Provide, or else the one for desktops.
    static Service& Get()
    {
        if (!Provider())
            Provider() = Service::Desktop();
        return *Provider();
    }

    // For a phone's start-up, and for tests. Null brings the provider for desktops back.
    static void Provide(std::unique_ptr<Service> provider) { Provider() = std::move(provider); }

private:
    static std::unique_ptr<Service>& Provider()
    {
        static std::unique_ptr<Service> provider;
        return provider;
    }
};

} // namespace Engine
