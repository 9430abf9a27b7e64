#pragma once
// The built-in texts of the chat's views. This is a port, so that another game can provide its own:
//
//     title->SetText(Engine::Port<IServiceLocalization>::Get()["Channels_Title"]);

#include "engine/Port.h"

#include <memory>
#include <string>

namespace Quib::UI {

class IServiceLocalization
{
public:
    virtual ~IServiceLocalization() = default;

    virtual std::string GetText(const std::string& id) const = 0; // returns the id itself if it has no text
    virtual const std::string& Language() const = 0;
    virtual void SetLanguage(std::string code) = 0;

    static std::unique_ptr<IServiceLocalization> Desktop(); // makes a LocalizationService

    std::string operator[](const std::string& id) const { return GetText(id); }
};

// Has English texts. For another language, the game's texts replace them: their keys are "ID_CHAT_KIT_" and the id in
// capitals.
class LocalizationService : public IServiceLocalization
{
public:
    std::string GetText(const std::string& id) const override;
    const std::string& Language() const override { return language; }
    void SetLanguage(std::string code) override { language = std::move(code); }

private:
    std::string language = "en";
};

} // namespace Quib::UI
