/*
 * Checks two ways of describing a type to the Json library. A class lists its members and methods
 * in a static Fields template, after which they can be found and called by name. A specialised
 * Json::Codec instead takes over the reading, writing and copying of a type. The codec here gets
 * an untyped context pointer whose real type depends on the operation: a Scene for reading, an int
 * for copying. The calls in the tests must pass the matching address.
 */
#include "json/Json.h"

#include <gtest/gtest.h>

namespace {

struct Scene
{
    std::map<int, std::string> objects;
};

// Refers to an object of a scene. Documents hold the object's number.
struct Link
{
    int id = 0;
    bool operator==(const Link&) const = default;
};

} // namespace

template <> struct Json::Codec<Link>
{
    static void Read(const Value& json, Link& into, const ReadOptions& options)
    {
        into.id = Json::Read<int>(json);
        if (!static_cast<Scene*>(options.context)->objects.contains(into.id))
            throw Error("no such object");
    }
    static Value Write(const Link& object, const WriteOptions&) { return object.id ? Value(object.id) : Value(); }
    static void Copy(const Link& from, Link& to, void* context) { to.id = from.id + *static_cast<int*>(context); }
};

namespace {

class Component
{
public:
    virtual ~Component() = default;
};

class Button : public Component
{
public:
    std::string label;
    std::vector<Link> targets;
    int clicks = 0;

    void OnClick() { ++clicks; }
    bool OnDrag(int distance, const std::string& name)
    {
        clicks += distance;
        label = name;
        return true;
    }

    template <class F> static void Fields(F& f)
    {
        f("label", &Button::label);
        f("targets", &Button::targets);
        f.Method("OnClick", &Button::OnClick);
        f.Method("OnDrag", &Button::OnDrag);
    }
};

TEST(TypeInfo, ListsMembersAndCallsMethodsByName)
{
    Button button;
    const Json::MemberList& members = Json::TypeOf<Button>().Members();
    const Json::Field* label = members.FindField("label");
    ASSERT_TRUE(label);
    EXPECT_EQ(label->type, &Json::TypeOf<std::string>());
    EXPECT_EQ(label->In(&button), &button.label);
    // clicks is a member of Button, but Fields leaves it out, so the lookup finds nothing.
    EXPECT_EQ(members.FindField("clicks"), nullptr);

    EXPECT_TRUE(members.FindMethod("OnClick")->Call(&button));
    EXPECT_TRUE(members.FindMethod("OnDrag")->Call(&button, 5, std::string("far")));
    EXPECT_FALSE(members.FindMethod("OnDrag")->Call(&button, 5));
    EXPECT_EQ(members.FindMethod("Destroy"), nullptr);
    // One click comes from OnClick and five from OnDrag. The call with too few arguments must
    // return false without running the method.
    EXPECT_EQ(button.clicks, 6);
    EXPECT_EQ(button.label, "far");
}

TEST(TypeInfo, ACodecAddsAKindOfMember)
{
    Scene scene{{{3, "door"}, {4, "key"}}};
    Button button;
    // The scene has no object 0, so the null has to stay a default Link without reaching the
    // lookup in Read. Write turns its id 0 back into null.
    Json::Read(Json::ParseText(R"({"targets": [3, null, 4]})"), button, {&scene});
    EXPECT_EQ(Json::WriteText(button), R"({"label":"","targets":[3,null,4]})");

    int offset = 100;
    Button copy;
    Json::Copy(button, copy, &offset);
    EXPECT_EQ(copy.targets[0].id, 103);
    EXPECT_FALSE(Json::Equal(button, copy));
    EXPECT_THROW(Json::Read(Json::ParseText(R"({"targets": [5]})"), button, {&scene}), Json::Error);
}

} // namespace
