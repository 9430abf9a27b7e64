#include "server/Worker.h"

#include "engine/time/Clock.h"

#include <gmock/gmock.h>

#include <future>

using namespace Tzor::Server;

// Otherwise what it counts could take the place of the old day's quests before these are settled.
TEST(Worker, FinishesAfterTheActionsThatAreDue)
{
    Engine::ManualClock clock;
    Schedule schedule;
    std::vector<std::string> order;
    std::promise<Worker::Finish> posted;
    Worker worker(schedule);
    worker.post = [&](Worker::Finish finish) { posted.set_value(std::move(finish)); };
    schedule.After(1, [&] { order.emplace_back("midnight"); });
    worker.Do([&] { return [&] { order.emplace_back("result"); }; });
    clock.Advance(1);
    posted.get_future().get()();
    EXPECT_THAT(order, testing::ElementsAre("midnight", "result"));
    EXPECT_TRUE(worker.IsIdle());
}
