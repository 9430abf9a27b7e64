/*
 * Checks messages that are sent through a tree of scene objects or to all listeners at once. A
 * listener is registered for an object and a name, and the parameter types of the Messenger must
 * match those of the name on that object. The tests use a house with a room in it and a radio in
 * the room, and read from the radio's counter who was called.
 */
#include "foundation/events/Messenger.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

namespace Tzor::Trevane {

namespace {

// OnPlay counts up while OnVolume overwrites, so the number shows which of them ran, and how often
// for OnPlay.
struct Radio : Engine::Component
{
    int heard = 0;

    void OnPlay() { ++heard; }
    void OnVolume(int volume) { heard = volume; }
    void OnIsPlaying(bool& answer) { answer = true; }
};

class MessengerTest : public testing::Test
{
protected:
    Engine::World world;
    Engine::SceneObject& house = world.Create("House");
    Engine::SceneObject& room = world.Create("Room", &house);
    Radio& radio = room.Add<Radio>();
};

} // namespace

TEST_F(MessengerTest, GoesDownTheTreeAndBringsAnswersBack)
{
    Messenger<>::AddListener(room, "Play", {&radio, &Radio::OnPlay});
    Messenger<bool&>::AddListener(room, "IsPlaying", {&radio, &Radio::OnIsPlaying});

    // The result tells only of the object that the message was sent to; the radio in the room
    // hears it all the same.
    EXPECT_FALSE(Messenger<>::Broadcast(&house, "Play")) << "the house itself doesn't listen";
    EXPECT_EQ(radio.heard, 1);
    // With the flag the message stays with the house and doesn't go down to the room.
    EXPECT_FALSE(Messenger<>::Broadcast(&house, "Play", true));
    EXPECT_EQ(radio.heard, 1);
    EXPECT_TRUE(Messenger<>::Broadcast(&room, "Play"));
    EXPECT_EQ(radio.heard, 2);

    bool playing = false;
    // The parameter is a reference, so the listener's answer lands in this variable.
    Messenger<bool&>::Broadcast(&house, "IsPlaying", playing);
    EXPECT_TRUE(playing);

    room.Destroy();
    // Neither a destroyed object nor null is an error: nobody hears the message and the result is
    // false.
    EXPECT_FALSE(Messenger<>::Broadcast(&room, "Play"));
    EXPECT_FALSE(Messenger<>::Broadcast(nullptr, "Play"));
    EXPECT_EQ(radio.heard, 2);
}

TEST_F(MessengerTest, ReachesEveryEnabledListenerOnce)
{
    Radio& other = house.Add<Radio>();
    Messenger<int>::AddListener(room, "Volume", {&radio, &Radio::OnVolume});
    Messenger<int>::AddListener(house, "Volume", {&other, &Radio::OnVolume});
    EXPECT_TRUE(Messenger<int>::BroadcastToAllListeners("Volume", 3));
    // Both radios hold 3 now.
    EXPECT_EQ(radio.heard + other.heard, 6);

    Messenger<>::AddListener(house, "Play", {&radio, &Radio::OnPlay});
    Messenger<>::AddListener(room, "Play", {&radio, &Radio::OnPlay});
    EXPECT_TRUE(Messenger<>::BroadcastToAllListeners("Play"));
    // The same method is registered for two objects but called once: 3 + 1 = 4.
    EXPECT_EQ(radio.heard, 4);

    radio.SetEnabled(false);
    other.Destroy();
    // One radio is disabled and the other destroyed, so nobody is left to reach, and the counter
    // stays at 4.
    EXPECT_FALSE(Messenger<int>::BroadcastToAllListeners("Volume", 5));
    EXPECT_FALSE(Messenger<int>::BroadcastToAllListeners("Nothing", 5));
    EXPECT_EQ(radio.heard, 4);
}

TEST_F(MessengerTest, RefusesMixedUpListeners)
{
    // Removing from a name that has no listeners is an error as well.
    EXPECT_THROW(Messenger<>::RemoveListener(room, "Mix", {&radio, &Radio::OnPlay}), std::logic_error);
    Messenger<>::AddListener(room, "Mix", {&radio, &Radio::OnPlay});
    EXPECT_THROW(Messenger<int>::AddListener(room, "Mix", {&radio, &Radio::OnVolume}), std::logic_error);
    EXPECT_THROW(Messenger<int>::RemoveListener(room, "Mix", {&radio, &Radio::OnVolume}), std::logic_error);
    EXPECT_THROW(Messenger<int>::Broadcast(&room, "Mix", 1), std::logic_error);
    EXPECT_THROW(Messenger<int>::BroadcastToAllListeners("Mix", 1), std::logic_error);

    // With its last listener gone the name is free, and may be used with other parameter types.
    Messenger<>::RemoveListener(room, "Mix", {&radio, &Radio::OnPlay});
    Messenger<int>::AddListener(room, "Mix", {&radio, &Radio::OnVolume});
    EXPECT_TRUE(Messenger<int>::Broadcast(&room, "Mix", 9));
    EXPECT_EQ(radio.heard, 9);

    // A listener that ended without removing itself doesn't disturb the others.
    Engine::SceneObject& shed = world.Create("Shed");
    // The same name may have other parameter types on another object. While the shed lived, a
    // broadcast to all would have met both kinds.
    Messenger<>::AddListener(shed, "Mix", {&shed.Add<Radio>(), &Radio::OnPlay});
    shed.Destroy();
    world.Step();
    EXPECT_TRUE(Messenger<int>::BroadcastToAllListeners("Mix", 7));
    EXPECT_EQ(radio.heard, 7);
}

} // namespace Tzor::Trevane
