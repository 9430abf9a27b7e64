#pragma once
// The two services of the chat's views that can be replaced: their texts, and the predefined stickers and phrases. Both
// live for the whole run and are never null. Main thread only.
//
//     title->SetText(Registry::Localization()->GetText("Channels_Title"));

#include <map>
#include <memory>
#include <string>

namespace Quib::UI {

class IQuibPredefinedInputDataProvider;

class IServiceLocalization
{
public:
    virtual ~IServiceLocalization() = default;

    virtual std::string GetText(const std::string& id) const = 0; // the id itself if there is no such text
    virtual const std::string& Language() const = 0;
    virtual void SetLanguage(std::string code) = 0;

    std::string operator[](const std::string& id) const { return GetText(id); }
};

// Its own texts are English. The game's language overrides one with the key "ID_CHAT_KIT_" and the id in capitals.
class LocalizationService : public IServiceLocalization
{
public:
    std::string GetText(const std::string& id) const override;
    const std::string& Language() const override { return language; }
    void SetLanguage(std::string code) override { language = std::move(code); }

private:
    std::string language = "en";
};

struct Registry
{
    static std::shared_ptr<IServiceLocalization>& Localization();
    static std::shared_ptr<IQuibPredefinedInputDataProvider>& PredefinedInputDataProvider();
};

} // namespace Quib::UI
