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

constexpr float SMALLEST_TEXT = 6.2f; // canvas units for an em, which are 1.2 mm on a phone
constexpr float BLANK = 0.25f;        // ems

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

// One line of a label's text, in pixels.
struct TextLine
{
    const Label* label;
    float begin;
    float end;
    float baseline;
    float em;
};

void AddLines(Label& label, std::vector<TextLine>& lines)
{
    const TextLayout& text = label.Arranged();
    const glm::vec2 origin = label.ToTextSpace({0, 0}), pixel = label.ToTextSpace({1, 1}) - origin;
    float baseline = -1;
    for (const TextLayout::Character& character : text.Characters()) {
        if (!character.isPlaced || character.isSpace)
            continue;
        const glm::vec2 pen = (character.pen - origin) / pixel;
        if (std::exchange(baseline, character.pen.y) != character.pen.y)
            lines.push_back({&label, pen.x, pen.x, pen.y, label.FontSize() * text.Scale() / pixel.x});
        lines.back().end = pen.x + character.advance * text.Scale() / pixel.x;
    }
}

// Whether the same label of two cells side by side leaves less than a blank between their names. Cells that overlap do
// so on purpose, as the cards of a pile do, and so do their numbers.
bool RunsInto(const TextLine& text, const TextLine& next)
{
    const float gap = next.begin - text.end;
    const bool isName = text.end - text.begin > 2 * text.em;
    return isName && gap >= 0 && gap < BLANK * text.em && std::abs(next.baseline - text.baseline) < 1 &&
           next.label != text.label && next.label->Object().name == text.label->Object().name;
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
    std::vector<TextLine> lines;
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
        else if (!label->ShownText().empty() && label->FontSize() * label->Arranged().Scale() < SMALLEST_TEXT)
            note("is too small to read");
        if (const std::string missing = label->MissingGlyphs(); !missing.empty())
            note("has no glyph for " + missing);
        AddLines(*label, lines);
    }
    for (const TextLine& text : lines)
        for (const TextLine& next : lines)
            if (RunsInto(text, next))
                faults.push_back(fmt::format("{}: \"{}\" runs into \"{}\"", PathOf(text.label->Object()),
                                             text.label->ShownText(), next.label->ShownText()));
    return faults;
}

} // namespace Journeys
