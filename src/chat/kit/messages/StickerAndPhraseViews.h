#pragma once
// The views that the message list shows for stickers and predefined phrases. The provider is on a QuibChatView's
// object, and registers itself with that view.

#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "chat/kit/messages/IQuibCustomMessageCellView.h"
#include "engine/scene/Template.h"

namespace Quib::UI {

class QuibChatView;

class QuibCustomPhraseView : public IQuibCustomMessageCellView
{
public:
    void SetPhrase(std::string text) { phrase = std::move(text); }
    void LoadView() override;

    template <class F> static void Fields(F& f) { f("phraseLabel", &QuibCustomPhraseView::phraseLabel); }

private:
    Engine::Handle<Engine::Label> phraseLabel;
    std::string phrase;
};

class QuibCustomStickerView : public IQuibCustomMessageCellView
{
public:
    void SetSticker(std::string_view stickerId); // shows the game's emblem if the sticker is unknown
    void LoadView() override;

    template <class F> static void Fields(F& f) { f("stickerImage", &QuibCustomStickerView::stickerImage); }

private:
    Engine::Handle<Engine::Image> stickerImage;
    Engine::AssetRef<Engine::Sprite> sticker;
};

class QuibPredefinedInputCustomViewProvider : public Engine::Component, public IQuibCustomMessageCellViewDataSource
{
public:
    Engine::RectTransform* GetCustomMessageCellViewNode(const Message& message) override;

    template <class F> static void Fields(F& f)
    {
        f("chatView", &QuibPredefinedInputCustomViewProvider::chatView);
        f("phrasePrefab", &QuibPredefinedInputCustomViewProvider::phrasePrefab);
        f("stickerPrefab", &QuibPredefinedInputCustomViewProvider::stickerPrefab);
    }

private:
    void OnCreate() override;

    Engine::Handle<QuibChatView> chatView;
    Engine::AssetRef<Engine::Template> phrasePrefab;
    Engine::AssetRef<Engine::Template> stickerPrefab;
};

} // namespace Quib::UI
