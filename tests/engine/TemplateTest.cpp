#include "engine/Template.h"

#include "SceneTest.h"
#include "engine/ComponentClass.h"

#include <vector>

using namespace Engine;

namespace Shop {

class Label : public Component
{
public:
    std::string text;
    int shown = 0;

    void Show(std::string value)
    {
        text = std::move(value);
        shown++;
    }

    template <class F> static void Fields(F& f)
    {
        f("text", &Label::text);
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
    std::string atCreation;

    void OnCreate() override { atCreation = title.Get() ? title.Get()->text : "none"; }

    template <class F> static void Fields(F& f)
    {
        f("price", &Panel::price);
        f("title", &Panel::title);
        f("pages", &Panel::pages);
        f("outside", &Panel::outside);
    }
};

static const ComponentClasses<Label, Panel> classes;

} // namespace Shop

namespace {

const char* const Description = R"({
    "name": "Shop", "tag": "window", "layer": 5, "position": [1, 2, 3],
    "components": [{"type_name": "Shop::Panel", "price": 7, "title": "Head/Title", "pages": ["", "Second"]}],
    "children": [
        {"name": "Head", "children": [
            {"name": "Title", "components": [{"type_name": "Shop::Label", "enabled": false, "text": "Welcome"}]}]},
        {"name": "Second", "active": false, "rotation": [0, 0, 1, 0]}]
})";

struct TemplateTest : SceneTest
{
    Template shop{Json::ParseText(Description)};
};

TEST_F(TemplateTest, GivesCopiesThatReferToThemselves)
{
    EXPECT_EQ(world.Find("Shop"), nullptr) << "the original is in no scene";
    EXPECT_EQ(shop.Root().Get<Shop::Panel>()->price, 7) << "but can be read";
    EXPECT_EQ(shop.Root().Get<Shop::Panel>()->atCreation, "");

    SceneObject& parent = world.Create("parent");
    SceneObject& first = shop.Instantiate(&parent);
    auto& panel = *first.Get<Shop::Panel>();
    EXPECT_EQ(first.tag, "window");
    EXPECT_EQ(first.layer, 5);
    EXPECT_EQ(first.position.z, 3);
    EXPECT_EQ(first.Find("Second")->rotation.z, 1);
    EXPECT_FALSE(first.Find("Second")->IsActiveSelf());
    EXPECT_FALSE(first.Find("Head/Title")->Get<Shop::Label>()->IsEnabled());
    EXPECT_EQ(panel.atCreation, "Welcome") << "fields are there when the hooks run";
    EXPECT_EQ(panel.title.Get(), first.Find("Head/Title")->Get<Shop::Label>());
    ASSERT_EQ(panel.pages.size(), 2u);
    EXPECT_EQ(panel.pages[0].Get(), &first);
    EXPECT_EQ(panel.pages[1].Get(), first.Find("Second"));

    // A copy of the copy takes over what has changed, and keeps references that lead out of the tree.
    panel.price = 8;
    panel.title.Get()->text = "Sale";
    panel.outside = &parent;
    SceneObject& second = world.Copy(first);
    auto& copy = *second.Get<Shop::Panel>();
    EXPECT_EQ(copy.price, 8);
    EXPECT_EQ(copy.atCreation, "Sale");
    EXPECT_EQ(copy.title.Get(), second.Find("Head/Title")->Get<Shop::Label>());
    EXPECT_EQ(copy.pages.at(1).Get(), second.Find("Second"));
    EXPECT_EQ(copy.outside.Get(), &parent);
    EXPECT_EQ(second.Parent(), nullptr);

    first.Destroy();
    Step();
    EXPECT_TRUE(copy.title);
}

TEST_F(TemplateTest, DeliversMessagesByMethodName)
{
    SceneObject& title = *shop.Instantiate().Find("Head/Title");
    auto& second = title.Add<Shop::Label>();
    EXPECT_EQ(title.SendMessage("Show", std::string("Hello")), 2);
    EXPECT_EQ(second.text, "Hello");
    EXPECT_EQ(title.SendMessage("Show", 5), 0) << "other parameters";
    EXPECT_EQ(title.SendMessage("Hide"), 0);
    title.Destroy();
    EXPECT_EQ(title.SendMessage("Show", std::string("Bye")), 0);
    EXPECT_EQ(second.shown, 1);
}

TEST_F(TemplateTest, RefusesWhatItCantRead)
{
    for (const auto& [text, reason] : std::vector<std::pair<const char*, const char*>>{
             {R"({"name": "A", "components": [{"type_name": "Shop::Lable"}]})", "Shop::Lable"},
             {R"({"components": [{"type_name": "Shop::Panel", "title": "Head"}]})", "title"},
             {R"({"components": [{"type_name": "Shop::Panel", "title": ""}]})", "title"},
             {R"({"components": [{"type_name": "Shop::Panel", "price": "cheap"}]})", "price"},
             {R"({"position": [1, 2]})", "position"}}) {
        try {
            Template broken(Json::ParseText(text));
            ADD_FAILURE() << text;
        } catch (const Json::Error& error) {
            EXPECT_NE(std::string(error.what()).find(reason), std::string::npos) << error.what();
        }
    }
}

} // namespace
