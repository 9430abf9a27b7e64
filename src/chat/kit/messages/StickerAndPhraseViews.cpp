/*
 * Gives sticker and phrase messages a view of their own. The provider goes by the message's type,
 * instantiates the matching prefab and hands it the picture or the text, which the view only
 * stores. LoadView then shows it and moves the view to its side of the cell, so the content must
 * be set before LoadView runs.
 */
#include "chat/kit/messages/StickerAndPhraseViews.h"

#include "chat/Stickers.h"
#include "chat/kit/QuibChatView.h"
#include "chat/kit/input/BuiltInPhrases.h"
#include "chat/kit/widgets/CustomLayoutGroup.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Neighbour.h"
#include "net/neighbours/ILanguage.h"

namespace Quib::UI {

namespace {

const Engine::ComponentClasses<QuibPredefinedInputCustomViewProvider, QuibCustomPhraseView, QuibCustomStickerView>
    customViewClasses;

// Does nothing while the view has no parent, or if the parent lacks a CustomLayoutGroupElement.
// The view must therefore be in its cell before LoadView runs, or it isn't moved to its side.
void AlignInCell(const Engine::SceneObject& view, Engine::Alignment anchor)
{
    if (auto* element = view.Parent() ? view.Parent()->Get<CustomLayoutGroupElement>() : nullptr)
        element->SetAnchor(anchor);
}

} // namespace

void QuibCustomPhraseView::LoadView()
{
    phraseLabel.Get()->SetPlainText(phrase);
    AlignInCell(Object(), Engine::Alignment::LEFT);
}

void QuibCustomStickerView::SetSticker(std::string_view stickerId)
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    // Missing gamedata is treated like an unknown sticker: Picture gets null.
    sticker = Krel::Stickers::Picture(gamedata ? FindByPK(gamedata->chatStickers, stickerId) : nullptr);
}

void QuibCustomStickerView::LoadView()
{
    stickerImage.Get()->SetSprite(sticker);
    AlignInCell(Object(), Engine::Alignment::RIGHT);
}

void QuibPredefinedInputCustomViewProvider::OnCreate()
{
    chatView.Get()->SetCustomDataViewSource(this);
}

Engine::RectTransform* QuibPredefinedInputCustomViewProvider::GetCustomMessageCellViewNode(const Message& message)
{
    const std::string_view type = message.Value(DataKey::TYPE);
    const std::string_view stickerId = message.Value(DataKey::STICKER_ID);
    if (type == DataType::STICKER && !stickerId.empty()) {
        Engine::SceneObject& view = stickerPrefab.Get()->Instantiate();
        view.Get<QuibCustomStickerView>()->SetSticker(stickerId);
        return Engine::RectTransform::On(view);
    }
    // A sticker message without an ID also ends here, and gets no view.
    if (type != DataType::PHRASE)
        return nullptr;
    const auto phrase =
        Engine::Port<IQuibPredefinedInputDataProvider>::Get().GetPhrase(message.Value(DataKey::PHRASE_ID));
    // Checked before the prefab is instantiated, so that an unknown phrase leaves no unused object
    // behind.
    if (!phrase)
        return nullptr;
    // The text is chosen once, here; a later change of language doesn't reach this view.
    const std::string language = Tzor::Client::Neighbour<Tzor::Client::ILanguage>().Locale();
    Engine::SceneObject& view = phrasePrefab.Get()->Instantiate();
    view.Get<QuibCustomPhraseView>()->SetPhrase(phrase->GetLocalizedContent(language));
    return Engine::RectTransform::On(view);
}

} // namespace Quib::UI
