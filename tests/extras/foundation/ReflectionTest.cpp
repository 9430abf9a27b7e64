/*
 * Checks access to fields and methods by name, through the lists that types give in Fields. A
 * component is made from its class name, then read, changed and called through a wrapper, while
 * the test looks at the same object directly to see the effect.
 */
#include "extras/foundation/Reflection.h"

#include "engine/scene/ComponentClass.h"

#include <gtest/gtest.h>

namespace Tzor::Trevane {

namespace {

struct Jar
{
    int honey = 3;
    template <class F> static void Fields(F& f) { f("honey", &Jar::honey); }
};

// Has a plain text, a list and an optional record, so that a path can lead to a value, to an entry
// or through something that may be absent.
struct Shelf : Engine::Component
{
    std::string label = "top";
    std::vector<int> weights{4, 5};
    std::optional<Jar> jar;

    void Fill(int amount) { jar = Jar{amount}; }
    void Fill(std::string text) { label = text; }

    template <class F> static void Fields(F& f)
    {
        f("label", &Shelf::label);
        f("weights", &Shelf::weights);
        f("jar", &Shelf::jar);
        // Both overloads share one name, so the cast picks which is listed; a call then chooses by
        // the type of its argument.
        f.Method("Fill", static_cast<void (Shelf::*)(int)>(&Shelf::Fill));
        f.Method("Fill", static_cast<void (Shelf::*)(std::string)>(&Shelf::Fill));
    }
};

const Engine::ComponentClasses<Shelf> shelfClass;

} // namespace

TEST(Reflection, ReachesWhatATypeLists)
{
    const auto made = ReflectionWrapper::ConstructInstance("Shelf");
    auto& shelf = dynamic_cast<Shelf&>(*made);
    const ReflectionWrapper wrapper(*made);
    // A path through an empty optional throws instead of creating the jar.
    EXPECT_THROW(wrapper.GetValue<int>("jar.honey"), std::invalid_argument) << "there is no jar";
    wrapper.Call("Fill", 9);
    wrapper.Call("Fill", std::string("low"));
    // The capital J still finds the field jar, so upper and lower case do not matter here.
    EXPECT_EQ(wrapper.GetValue<int>("Jar.honey"), 9);
    wrapper.SetField("jar.honey", 2);
    EXPECT_EQ(shelf.jar->honey, 2);
    EXPECT_EQ(shelf.label, "low");
    EXPECT_THROW(wrapper.GetValue<int>("label"), std::invalid_argument);
    // A double fits neither overload and is refused rather than cut to 1.
    EXPECT_THROW(wrapper.Call("Fill", 1.5), std::invalid_argument);

    EXPECT_EQ(ReflectionUtility::GetFirstValueOfType<std::string>(shelf), &shelf.label);
    EXPECT_EQ(ReflectionUtility::GetFirstValueOfType<bool>(shelf), nullptr);
    // The last argument is an index into the list: entry 1 of {4, 5} is 5.
    EXPECT_EQ(ReflectionUtility::GetValue<int>(shelf, "weights", 1), 5);
    EXPECT_EQ(ReflectionUtility::ConvertToType<int>("7"), 7);
}

} // namespace Tzor::Trevane
