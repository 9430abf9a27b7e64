/*
 * Runs a small decision task from a prefab to its result. The manager finds the task in a bundle,
 * the task gathers interests, and its weighting asks a scheme to rate each of them. The result
 * then holds the weights and can be searched or averaged. The bundle has to be written before the
 * library opens the folder, and the library must exist before the manager.
 */
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "extras/data/AIManager.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <zip.h>

namespace Tzor::Trevane::DynamicAI {

namespace {

struct Prey : AIInterestBase
{
    int weight;
    explicit Prey(int weight) : weight(weight) {}
};

// Rates prey by its bare weight and declines weights of 0 or less. An interest of another type
// would make the casts throw.
struct BySize : AISchemeBase
{
    int Evaluate(const AIInterestBase&, const AIInterestBase& interest) const override
    {
        return dynamic_cast<const Prey&>(interest).weight;
    }
    bool CanEvaluate(const AIInterestBase&, const AIInterestBase& interest) const override
    {
        return dynamic_cast<const Prey&>(interest).weight > 0;
    }
};

// The scheme lives only for the duration of the call, which is enough as the result is a plain
// number.
struct Hunger : AIWeightingBase
{
    int GetWeighting(const AIInterestBase& source, const AIInterestBase& interest) const override
    {
        const BySize scheme;
        return EnumerateSchemes({&scheme}, source, interest);
    }
};

struct Hunt : AITaskBase
{
    Hunger hunger;
    std::unique_ptr<AITaskResultBase> Run(const Interest& source) override
    {
        // Without variance the weights are exact, as the expected values below need.
        hunger.lowVariance = hunger.highVariance = 0;
        return std::make_unique<AITaskResultBase>(source, GetInterests(source), hunger);
    }
    std::vector<Interest> GetInterests(const Interest&) override
    {
        return {std::make_shared<Prey>(40), std::make_shared<Prey>(60), std::make_shared<Prey>(900)};
    }
};

// Makes the type known by its name before the tests run, so that "type_name" in the prefab can
// create it.
const Engine::ComponentClasses<Hunt> huntClass;

} // namespace

TEST(DynamicAI, TasksWeighTheirInterests)
{
    const TemporaryFolder folder;
    const std::string_view text = R"({"name": "Hunt", "components": [{"type_name": "Hunt"}]})";
    zip_t* archive = zip_open((folder.path / "Resources").c_str(), ZIP_CREATE, nullptr);
    zip_file_add(archive, "assets/bundles/dynamicai/tasks/hunt.prefab",
                 zip_source_buffer(archive, text.data(), text.size(), 0), 0);
    // The archive is written only on closing, and the buffer isn't copied, so the text has to live
    // until here.
    zip_close(archive);
    Engine::AssetLibrary library(folder.path);
    Engine::World world;
    const AIManager& manager = world.Create("Manager").Add<AIManager>();
    EXPECT_EQ(AIManager::Instance(), &manager);
    // The bundle holds a task but no weighting, so there is none to be found.
    EXPECT_EQ(manager.GetWeighting<Hunger>(), nullptr);

    const auto result = manager.StartTask<Hunt>(std::make_shared<Prey>(0));
    ASSERT_TRUE(result);
    // 40 and 60 are both 10 away from 50.
    EXPECT_EQ(result->GetClosestInterest<Prey>(50)->weight, 60) << "the later of two equally close ones";
    EXPECT_EQ(result->GetClosestInterest<Prey>(45)->weight, 40);
    // The weight of 900 is capped at 100; the sum of 200 is divided as integers, to 66.
    EXPECT_EQ(result->AverageWeighting(), (40 + 60 + 100) / 3);

    Hunger hunger;
    const auto tiny = std::make_shared<Prey>(0);
    const AITaskResultBase single(tiny, {tiny}, hunger);
    // A lone interest gets the full 100 even though the scheme declines its weight of 0, while the
    // average stays 0.
    EXPECT_EQ(single.WeightedInterests()[0].second, 100);
    EXPECT_EQ(single.AverageWeighting(), 0);
}

} // namespace Tzor::Trevane::DynamicAI
