#include "Sight.h"

#include "assets/AssetId.h"
#include "canvas/Canvas.h"
#include "canvas/CanvasGroup.h"
#include "canvas/pointer/EventSystem.h"
#include "canvas/text/Label.h"
#include "engine/scene/World.h"
#include "foundation/text/Text.h"

namespace Journeys {

using namespace Engine;

namespace {

template <class T> std::vector<T*> AllActive()
{
    std::vector<T*> all;
    for (const SceneObject* root : World::Instance().Roots())
        std::ranges::copy(root->GetAllBelow<T>(), std::back_inserter(all));
    return all;
}

bool IsVisible(const SceneObject& object)
{
    const Rect pixels = VisiblePixels(object);
    return pixels.width > 0 && pixels.height > 0;
}

bool HasRawKey(std::string_view text)
{
    const size_t at = text.find("ID_");
    return at != text.npos && (at == 0 || !std::isalnum(static_cast<unsigned char>(text[at - 1])));
}

} // namespace

Rect VisiblePixels(const SceneObject& object)
{
    Canvas* canvas = Canvas::RootOf(object);
    const RectTransform* rect = object.Get<RectTransform>();
    return canvas && rect && object.IsActive() && object.Listens() ? canvas->VisiblePixels(*rect) : Rect();
}

std::string PathOf(const SceneObject& object)
{
    return object.Parent() ? PathOf(*object.Parent()) + '/' + object.name : object.name;
}

std::vector<SceneObject*> VisibleMatches(std::string_view what)
{
    const std::string text = Tzor::Trevane::Localize(what);
    const std::string_view name = what.substr(what.rfind('/') + 1); // all of it if there is no slash
    std::vector<SceneObject*> found;
    for (const RectTransform* rect : AllActive<RectTransform>()) {
        SceneObject& object = rect->Object();
        const Label* label = object.Get<Label>();
        const bool isNamed = EndsWithSegments(object.name, name) &&
                             (name == what || EndsWithSegments(PathOf(object), what)); // last, as PathOf is slow
        const bool matches =
            isNamed || (label && label->IsEnabled() && (label->Text() == text || label->ShownText() == text));
        if (matches && IsVisible(object))
            found.push_back(&object);
    }
    return found;
}

bool IsReachable(SceneObject& object)
{
    if (!IsVisible(object) || !CanvasGroup::AllowsInteraction(object))
        return false;
    const glm::vec2 center = VisiblePixels(object).Center();
    Graphic* hit = EventSystem::HitTest(center);
    if (!hit || EventSystem::Instance().IsEcho(center))
        return false;
    const SceneObject* button = EventSystem::FindHandler<IPointerClickHandler>(&object);
    const SceneObject* list = EventSystem::FindHandler<IDragHandler>(&object);
    return hit->Object().IsBelow(object) || object.IsBelow(hit->Object()) ||
           (button ? button == EventSystem::FindHandler<IPointerClickHandler>(&hit->Object())
                   : list && list == EventSystem::FindHandler<IDragHandler>(&hit->Object()));
}

std::vector<std::string> FaultyTexts()
{
    std::vector<std::string> faults;
    for (Label* label : AllActive<Label>()) {
        if (!label->IsEnabled() || !IsVisible(label->Object()))
            continue;
        const auto note = [&](std::string_view fault) {
            faults.push_back(fmt::format("{}: \"{}\" {}", PathOf(label->Object()), label->ShownText(), fault));
        };
        if (HasRawKey(label->ShownText()))
            note("has a raw text key");
        else if (!label->Fits())
            note("doesn't fit its box");
        if (const std::string missing = label->MissingGlyphs(); !missing.empty())
            note("has no glyph for " + missing);
    }
    return faults;
}

} // namespace Journeys
