/*
 * JSON descriptions become templates, whose copies are then compared with what the text asked for.
 * Label and Panel expose fields and methods by name, which lets the tests follow references,
 * messages, event bindings and asset ids from text to live objects. Read builds a template with a
 * finder for nested ones and collects the assets that it names, while shop is a ready description
 * for the simpler cases. Later tests nest templates with overrides and check the errors for
 * unusable input.
 */
#include "engine/scene/Template.h"

#include "SceneTest.h"
#include "engine/scene/ComponentClass.h"

#include <vector>

using namespace Engine;

namespace Shop {

struct Picture : Asset
{
    static constexpr std::string_view KIND = "picture";
};

// It isn't a Component, so a handle of this type shows that a reference can be resolved through an
// interface that a component also inherits.
struct Readable
{
    virtual ~Readable() = default;
};

enum class Mood
{
    CALM,
    ANGRY,
};
// Bindings can then give the argument by name: "ANGRY" reaches ShowMood, while "SAD" is refused.
JSON_ENUM(Mood, CALM, ANGRY)

class Label : public Component, public Readable
{
public:
    AssetRef<Picture> icon;
    Color color;
    Event<int> onTap;
    std::string text;
    int shown = 0;

    void Show(std::string value)
    {
        text = std::move(value);
        shown++;
    }

    void ShowNumber(int value) { Show(fmt::format("#{}", value)); }
    void ShowMood(Mood mood) { Show(mood == Mood::ANGRY ? "!" : "."); }
    void Clear() { text.clear(); }

    template <class F> static void Fields(F& f)
    {
        f("text", &Label::text);
        f("icon", &Label::icon);
        f("color", &Label::color);
        f("onTap", &Label::onTap);
        // Two methods share the name "Show", and the argument's type picks between them: 5 gives
        // "#5" here, and "Hello" goes to the text version registered below.
        f.Method("Show", &Label::ShowNumber);
        f.Method("Feel", &Label::ShowMood);
        f.Method("Clear", &Label::Clear);
        f.Method("Show", &Label::Show);
    }
};

class Panel : public Component
{
public:
    int price = 5;
    Handle<Label> title;
    std::vector<Handle<SceneObject>> pages;
    Handle<SceneObject> outside;
    Handle<Readable> readable;
    // It holds the title's text as OnCreate saw it, which tells whether references and fields were
    // complete before the hooks ran. It stays empty as long as OnCreate hasn't run, and is "none"
    // if the title was missing then.
    std::string atCreation;

    void Raise(int amount) { price += amount; }

    void OnCreate() override { atCreation = title.Get() ? title.Get()->text : "none"; }

    template <class F> static void Fields(F& f)
    {
        f("price", &Panel::price);
        f("title", &Panel::title);
        f("pages", &Panel::pages);
        f("outside", &Panel::outside);
        f("readable", &Panel::readable);
        f.Method("Raise", &Panel::Raise);
    }
};

namespace Old {
// A second class with the same short name makes "Panel" alone ambiguous, so descriptions must
// write "Shop::Panel", whereas "Label" is enough.
class Panel : public Component
{
};
} // namespace Old

static const ComponentClasses<Label, Panel, Old::Panel> classes;

} // namespace Shop

namespace {

// A reference is a path from the root, and the empty one in pages is the root itself. The title
// names an object, but its handle wants a Label, so the one on that object is taken.
const char* const DESCRIPTION = R"({
    "name": "Shop", "tag": "window", "layer": 5, "position": [1, 2, 3],
    "components": [{"type_name": "Shop::Panel", "price": 7, "title": "Head/Title", "pages": ["", "Second"]}],
    "children": [
        {"name": "Head", "children": [
            {"name": "Title", "components": [{"type_name": "Shop::Label", "enabled": false, "text": "Welcome"}]}]},
        {"name": "Second", "active": false, "rotation": [0, 0, 1, 0]}]
})";

struct TemplateTest : SceneTest
{
    Template shop{Json::ParseText(DESCRIPTION)};
    std::map<std::string, std::string> files;
    std::vector<AssetUse> uses;

    std::shared_ptr<Template> Read(const std::string& text, const std::string& id = "file")
    {
        // Nested templates are read with the same finder and the same list of uses, so they can
        // contain others in turn. An unknown name gives null, which the outer template reports as
        // an error.
        const auto find = [this](const std::string& inner) {
            return files.contains(inner) ? Read(files[inner], inner) : nullptr;
        };
        return std::make_shared<Template>(Json::ParseText(text), TemplateOptions{id, find, &uses});
    }
};

TEST_F(TemplateTest, GivesCopiesThatReferToThemselves)
{
    EXPECT_EQ(world.Find("Shop"), nullptr) << "the original is in no scene";
    EXPECT_EQ(shop.Root().Get<Shop::Panel>()->price, 7) << "but can be read";
    // The original's hooks haven't run, or this would be "Welcome".
    EXPECT_EQ(shop.Root().Get<Shop::Panel>()->atCreation, "");

    SceneObject& parent = world.Create("parent");
    SceneObject& first = shop.Instantiate(&parent);
    auto& panel = *first.Get<Shop::Panel>();
    EXPECT_EQ(first.tag, "window");
    EXPECT_EQ(first.layer, 5);
    EXPECT_EQ(first.Position().z, 3);
    EXPECT_EQ(first.Find("Second")->Rotation().z, 1);
    EXPECT_FALSE(first.Find("Second")->IsActiveSelf());
    EXPECT_FALSE(first.Find("Head/Title")->Get<Shop::Label>()->IsEnabled());
    EXPECT_EQ(panel.atCreation, "Welcome") << "fields are there when the hooks run";
    EXPECT_EQ(panel.title.Get(), first.Find("Head/Title")->Get<Shop::Label>());
    ASSERT_EQ(panel.pages.size(), 2u);
    EXPECT_EQ(panel.pages[0].Get(), &first);
    EXPECT_EQ(panel.pages[1].Get(), first.Find("Second"));

    // A copy of the copy includes what was changed in the first one, and keeps references to objects outside the tree.
    panel.price = 8;
    // The copy must be taken from the live objects and not from the description: its OnCreate then
    // sees "Sale" instead of "Welcome".
    panel.title.Get()->text = "Sale";
    // The parent lies outside the copied tree, so the copy keeps pointing at this very object,
    // while title and pages are led to the copy's own parts.
    panel.outside = &parent;
    SceneObject& second = world.Copy(first);
    auto& copy = *second.Get<Shop::Panel>();
    EXPECT_EQ(copy.price, 8);
    EXPECT_EQ(copy.atCreation, "Sale");
    EXPECT_EQ(copy.title.Get(), second.Find("Head/Title")->Get<Shop::Label>());
    EXPECT_EQ(copy.pages.at(1).Get(), second.Find("Second"));
    EXPECT_EQ(copy.outside.Get(), &parent);
    EXPECT_EQ(second.Parent(), nullptr);

    // If the copy's title still led into the first tree, it would be empty after this.
    first.Destroy();
    Step();
    EXPECT_TRUE(copy.title);
}

TEST_F(TemplateTest, CantBeDestroyed)
{
    // Whatever the two calls below log is swallowed, and the former sink is put back before the
    // result is checked.
    const LogSink sink = SetLogSink([](LogLevel, std::string_view) {});
    shop.Root().Find("Head")->Destroy();
    shop.Root().Get<Shop::Panel>()->Destroy();
    SetLogSink(sink);
    Step();
    // Had either call taken effect, the new copy would lack its panel or the title under Head.
    EXPECT_TRUE(shop.Instantiate().Get<Shop::Panel>()->title);
}

TEST_F(TemplateTest, DeliversMessagesByNameAndArgumentType)
{
    SceneObject& top = shop.Instantiate();
    SceneObject& title = *top.Find("Head/Title");
    // Title now has two labels, so a delivered message counts 2. The first one is disabled by the
    // description and is still reached.
    auto& second = title.Add<Shop::Label>();
    EXPECT_EQ(title.SendMessage("Show", "Hello"), 2);
    EXPECT_EQ(second.text, "Hello");
    // SendMessage asks only the components of the object itself, and the panel has no "Show";
    // BroadcastMessage also goes down to the labels under Head.
    EXPECT_EQ(top.SendMessage("Show", 5), 0);
    EXPECT_EQ(top.BroadcastMessage("Show", 5), 2);
    EXPECT_EQ(second.text, "#5");
    EXPECT_EQ(title.SendMessage("Clear", 1.5f), 2) << "a spare argument is dropped";
    EXPECT_EQ(second.text, "");

    std::string log;
    const LogSink sink = SetLogSink([&](LogLevel, std::string_view text) { log = text; });
    // A name that no component knows is passed over silently, while a known name whose argument
    // fits no version is logged. Both count 0.
    EXPECT_EQ(title.SendMessage("Hide"), 0);
    EXPECT_EQ(log, "");
    EXPECT_EQ(title.SendMessage("Show", 1.5f), 0);
    EXPECT_EQ(log, "Show of Shop::Label takes other arguments");
    SetLogSink(sink);
    title.Destroy();
    // No step has run since Destroy, yet the object no longer takes messages.
    EXPECT_EQ(title.SendMessage("Show", "Bye"), 0);
}

TEST_F(TemplateTest, IdsTellApartWhatPathsCant)
{
    // Both children are called "Row", so a path can't tell them apart. The id "second" names the
    // lower row, and "lower" names one of two labels on the upper row; in pages, where objects are
    // wanted, it stands for the object with that label. An id can also begin a path, as in
    // "second/Deep", and the bare name "Deep" is found below the direct children.
    SceneObject& top = Read(R"({"layer": 5,
        "components": [{"type_name": "Shop::Panel", "title": "lower", "readable": "Deep",
                        "pages": ["second", "lower", "second/Deep", "."]}],
        "children": [{"name": "Row", "components": [{"type_name": "Label"},
                                                    {"type_name": "Label", "component_id": "lower"}]},
                     {"name": "Row", "id": "second", "children": [{"name": "Deep", "components": [{"type_name": "Label"}]}]}]
    })")
                           ->Instantiate();
    const auto& panel = *top.Get<Shop::Panel>();
    SceneObject& deep = top.Child(1).Child(0);
    EXPECT_EQ(panel.title.Get(), top.Child(0).GetAll<Shop::Label>()[1]);
    EXPECT_EQ(panel.readable.Get(), deep.Get<Shop::Readable>());
    EXPECT_EQ(panel.pages, (std::vector<Handle<SceneObject>>{&top.Child(1), &top.Child(0), &deep, &top}));
    // Neither Deep nor its row gives a layer, so the root's is passed down.
    EXPECT_EQ(deep.layer, 5);
}

TEST_F(TemplateTest, CallsBindingsAndThenAddedListeners)
{
    // "Raise" has no target and finds the panel on the button's parent. A binding without an
    // argument passes on the event's own number, so A shows "#3"; a given argument replaces it and
    // also picks the method, so B shows "7" through the text version and not "#7".
    SceneObject& top = Read(R"({"components": [{"type_name": "Shop::Panel"}], "children": [
        {"name": "Button", "components": [{"type_name": "Label", "onTap": [
            "Raise", {"method": "Raise", "argument": 100}, "A.Show", {"target": "B", "method": "Show", "argument": "7"},
            {"target": "C", "method": "Feel", "argument": "ANGRY"}, "D.Clear"]}]},
        {"name": "A", "components": [{"type_name": "Label"}]}, {"name": "B", "components": [{"type_name": "Label"}]},
        {"name": "C", "components": [{"type_name": "Label"}]},
        {"name": "D", "components": [{"type_name": "Label", "text": "old"}]}]})")
                           ->Instantiate();
    auto& button = *top.Find("Button")->Get<Shop::Label>();
    auto& panel = *top.Get<Shop::Panel>();
    button.onTap.Add({&panel, [&](int) { panel.price *= 2; }});
    // The copy is made before the first call, so its price is still 5.
    SceneObject& copy = world.Copy(top);
    button.onTap.Call(3);
    // The bindings add 3 and 100 to 5, and only then the listener doubles it to 216. In the other
    // order it would be 113.
    EXPECT_EQ(panel.price, (5 + 3 + 100) * 2);
    for (const auto& [name, text] : {std::pair{"A", "#3"}, {"B", "7"}, {"C", "!"}, {"D", ""}})
        EXPECT_EQ(top.Find(name)->Get<Shop::Label>()->text, text);

    // The copy gets 5 + 1 + 100 = 106. The listener added in code isn't carried over: it would
    // have doubled the original's price again and spoilt the 316 below.
    copy.Find("Button")->Get<Shop::Label>()->onTap.Call(1);
    EXPECT_EQ(copy.Get<Shop::Panel>()->price, 106) << "the copy's bindings lead into the copy";
    button.onTap.RemoveAdded();
    // Only the bindings are left, so 216 + 0 + 100 = 316.
    button.onTap.Call(0);
    EXPECT_EQ(panel.price, 316) << "the authored ones stay";
}

TEST_F(TemplateTest, SharesAssetsAndResolvesThemLate)
{
    const auto source = Read(R"({"components": [{"type_name": "Label", "icon": "leaf", "color": "#ff000080"}]})");
    ASSERT_EQ(uses.size(), 1u);
    EXPECT_EQ(uses[0].id + " " + uses[0].kind, "leaf picture");
    // The location is the way through the JSON to the value, with list places in brackets.
    EXPECT_EQ(uses[0].location, (std::vector<std::string>{"components", "[0]", "icon"}));

    std::shared_ptr<Shop::Picture> leaf;
    int requests = 0;
    // The lambda holds leaf by reference, so it answers null until the test fills it in, and it
    // counts each request.
    const AssetResolver before = SetAssetResolver([&](std::string_view, std::string_view) { return requests++, leaf; });
    auto& label = *source->Instantiate().Get<Shop::Label>();
    EXPECT_EQ(label.color.ToHex(), "#ff000080");
    // Making a copy asks for nothing; the first look at the icon does.
    EXPECT_EQ(requests, 0);
    EXPECT_FALSE(label.icon);
    EXPECT_FALSE(label.icon);
    EXPECT_EQ(requests, 1) << "a missing one isn't asked for in every frame";
    leaf = std::make_shared<Shop::Picture>();
    // The failed lookup is remembered, so a newly available asset is found only after this call.
    RetryMissingAssets();
    EXPECT_EQ(label.icon.Get(), leaf.get());

    // This asset was never named in a description, so the copy can only have it by sharing the
    // same object.
    label.icon = std::make_shared<Shop::Picture>();
    EXPECT_EQ(world.Copy(label.Object()).Get<Shop::Label>()->icon.Get(), label.icon.Get());
    SetAssetResolver(before);
}

TEST_F(TemplateTest, ContainsOthersWithOverrides)
{
    // The id "caption" lets the title and later overrides reach Text without spelling out Frame.
    files["card"] = R"({"name": "Card", "components": [{"type_name": "Shop::Panel", "price": 2, "title": "caption"}],
        "children": [{"name": "Frame", "children": [
                         {"name": "Text", "id": "caption", "components": [{"type_name": "Label", "text": "plain"}]}]},
                     {"name": "Shine"}]})";
    // It changes only the price of the card's panel, and the title that the card set must survive.
    files["gold"] = R"({"template": "card", "components": [{"type_name": "Shop::Panel", "price": 9}]})";
    // The overrides come in layers: the card's price 2 becomes 9 in gold, and the outer text only
    // adds "outside" to the same panel. That empty reference means the root of the text that it is
    // written in, so it leads to top and not to Second.
    SceneObject& top = Read(R"({"components": [{"type_name": "Shop::Panel", "title": "Second/caption"}], "children": [
        {"template": "card", "components": [{"type_name": "Shop::Panel", "remove": true}]},
        {"template": "gold", "name": "Second", "position": [1, 2], "children": [{"name": "Badge"}],
         "components": [{"type_name": "Shop::Panel", "outside": ""}],
         "overrides": {"caption": {"components": [{"type_name": "Label", "text": "rich"}]}, "Shine": {"remove": true}}}]
    })")
                           ->Instantiate();

    SceneObject& second = *top.Find("Second");
    const auto& panel = *second.Get<Shop::Panel>();
    EXPECT_EQ(top.Find("Card")->Get<Shop::Panel>(), nullptr);
    EXPECT_EQ(top.Find("Card/Frame/Text")->Get<Shop::Label>()->text, "plain");
    // An entry for a type that the contained template already has changes that component instead
    // of adding another.
    EXPECT_EQ(second.ComponentCount(), 1);
    EXPECT_EQ(panel.price, 9);
    // The overriding text is in place before the hooks run, or this would be "plain".
    EXPECT_EQ(panel.atCreation, "rich");
    EXPECT_EQ(panel.outside.Get(), &top);
    EXPECT_EQ(top.Get<Shop::Panel>()->title, panel.title);
    EXPECT_EQ(second.Position(), glm::vec3(1, 2, 0));
    // Shine was removed, which leaves Frame, and the added Badge comes after it.
    EXPECT_EQ(second.ChildCount(), 2);
    EXPECT_EQ(second.Child(1).name, "Badge");
}

TEST_F(TemplateTest, AnErrorNamesFileObjectAndKey)
{
    // The exception is caught by hand because both its message and its location are compared.
    try {
        Read(R"({"name": "A", "children": [{}, {"name": "B", "components": [{"type_name": "Label", "txet": ""}]}]})");
        ADD_FAILURE();
    } catch (const TemplateError& error) {
        // The message gives the file's id, the path by names, the component and the key, while the
        // location counts by index: the unnamed first child makes B "[1]".
        EXPECT_STREQ(error.what(), R"(file: A/B: Label: txet: unknown key "txet"; did you mean "text"?)");
        EXPECT_EQ(error.location, (std::vector<std::string>{"children", "[1]", "components", "[0]", "txet"}));
    }
}

TEST_F(TemplateTest, RefusesWhatItCantRead)
{
    // "loop" contains itself, and "plain" is a valid template without any content, so in the last
    // case only the override can be at fault.
    files = {{"loop", R"({"children": [{"template": "loop"}]})"}, {"plain", "{}"}};
    // Each text has to fail, and the reason is just a piece of the expected problem, so the rest
    // of the wording may change.
    for (const auto& [text, reason] : std::vector<std::pair<const char*, const char*>>{
             {R"({"components": [{"type_name": "Lable"}]})", R"(did you mean "Label")"},
             {R"({"components": [{"type_name": "Panel"}]})", "Shop::Old::Panel or Shop::Panel"},
             {R"({"components": [{"type_name": "Shop::Panel", "title": "Head"}]})",
              R"(title: there is no object "Head")"},
             {R"({"components": [{"type_name": "Shop::Panel", "title": ""}]})", "has no Shop::Label"},
             {R"({"components": [{"type_name": "Shop::Panel", "price": "cheap"}]})", "price"},
             {R"({"components": [{"type_name": "Label", "color": "#12345"}]})", "no colour"},
             {R"({"components": [{"type_name": "Label", "onTap": "Close"}]})", R"(method "Close")"},
             {R"({"components": [{"type_name": "Label", "onTap": {"method": "Feel", "argument": "SAD"}}]})", "Feel"},
             {R"({"components": [{"type_name": "Shop::Panel", "title": "."}, {"type_name": "Label"},
                                 {"type_name": "Label"}]})",
              "several components"},
             {R"({"components": [{"type_name": "Shop::Panel", "outside": "A"}],
                  "children": [{"name": "A"}, {"name": "A"}]})",
              "several objects"},
             {R"({"id": "a", "children": [{"id": "a"}]})", "given twice"},
             {R"({"postion": [1, 2]})", R"(did you mean "position")"},
             {R"({"rotation": [1, 2]})", "rotation"},
             {R"({"template": "absent"})", "no template"},
             {R"({"template": "loop"})", "contains itself"},
             {R"({"template": "plain", "overrides": {"Gone": {}}})", R"(no object "Gone")"}}) {
        try {
            Read(text);
            ADD_FAILURE() << text;
        } catch (const TemplateError& error) {
            EXPECT_NE(error.problem.find(reason), std::string::npos) << error.what();
        }
    }
}

} // namespace
