#pragma once
// The cells of the message list. A cell is reused for other rows, and filled completely each time. Their templates are
// the resources "QuibPrefabs/MessageCells/".

#include "canvas/Image.h"
#include "chat/kit/QuibBaseComponent.h"
#include "chat/kit/messages/QuibMessageCellModel.h"
#include "chat/kit/text/TextWithEmoji.h"
#include "chat/kit/widgets/QuibTranslationToggleComponent.h"

namespace Quib::UI {

class QuibMessageCellView : public QuibBaseComponent
{
public:
    using Row = std::shared_ptr<Model::QuibMessageCellModel>;

    int rowNumber = 0;

    virtual void SetData(Row shown, bool appTranslationEnabled); // the row must not be null
    void SetCustomData(Engine::RectTransform* view);             // replaces the text by it; null only hides the text

    template <class F> static void Fields(F& f)
    {
        QuibBaseComponent::Fields(f);
        f("backgroundImage", &QuibMessageCellView::backgroundImage);
        f("messageLabel", &QuibMessageCellView::messageLabel);
        f("customNode", &QuibMessageCellView::customNode);
        f("timeLabel", &QuibMessageCellView::timeLabel);
    }

protected:
    void ShowMessage(std::string_view written) const;

    Row model; // shared with the list; null before SetData

private:
    void ClearCustomNode(bool isShown) const;

    Engine::Handle<Engine::Image> backgroundImage; // this and the following handles may be empty
    Engine::Handle<TextWithEmoji> messageLabel;
    Engine::Handle<Engine::SceneObject> customNode;
    Engine::Handle<Engine::Label> timeLabel;
};

class QuibMessageDateHeaderCellView : public QuibMessageCellView
{
public:
    void SetData(Row shown, bool appTranslationEnabled) override;
};

// Shows a message that the player has sent, with the state of its delivery.
class QuibMessageUserCellView : public QuibMessageCellView
{
public:
    void SetData(Row shown, bool appTranslationEnabled) override;

    template <class F> static void Fields(F& f)
    {
        QuibMessageCellView::Fields(f);
        f("sentStatusImage", &QuibMessageUserCellView::sentStatusImage);
        f("deliveryStatusImage", &QuibMessageUserCellView::deliveryStatusImage);
    }

private:
    Engine::Handle<Engine::Image> sentStatusImage;
    Engine::Handle<Engine::Image> deliveryStatusImage;
};

// Shows a message of somebody else, with their name and role above it.
class QuibMessageOtherCellView : public QuibMessageCellView
{
public:
    Engine::Listener<int /*rowNumber*/> onTranslateToggle;
    Engine::Listener<const Model::QuibMessageCellModel&, QuibMessageCellView&> onNickClick;

    void SetData(Row shown, bool appTranslationEnabled) override;

    void OnClickNick();
    void OnClickTranslate();

    template <class F> static void Fields(F& f)
    {
        using This = QuibMessageOtherCellView;
        QuibMessageCellView::Fields(f);
        f("nickLabel", &This::nickLabel);
        f("translateToggleNode", &This::translateToggleNode);
        f.Method("OnClickNick", &This::OnClickNick);
        f.Method("OnClickTranslate", &This::OnClickTranslate);
    }

private:
    std::string NickText() const; // as rich text

    Engine::Handle<TextWithEmoji> nickLabel;
    Engine::Handle<QuibTranslationToggleComponent> translateToggleNode;
};

} // namespace Quib::UI
