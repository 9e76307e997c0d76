/*
 * Checks what game objects are told when things touch, and which things the physics lets touch at
 * all. Most tests build a scene in a fresh TestWorld, hang Listener components on the objects,
 * advance the world in steps of 0.02 seconds and then compare the listeners' counts, or positions
 * and speeds, with values worked out by hand. Because the counts only grow, a test that needs a
 * single phase remembers the count beforehand or resets it. The tests of heaps limit how much work
 * many things in one spot may cause, and two of them drive the broadphase directly, with no world
 * around it.
 */
#include <gtest/gtest.h>

#include <deque>

#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/FeltLayers.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Native.h"
#include "engine/physics/Things.h"
#include "support/TestWorld.h"

namespace game {
namespace {

// Counts the calls of each kind. A test may set `onEnter` to act during the first one.
class Listener : public Component {
public:
    // Contacts with solid things and contacts with triggers are counted apart, so that a test can
    // also show that the wrong kind did not arrive.
    int enters = 0, stays = 0, exits = 0;
    int triggerEnters = 0, triggerStays = 0, triggerExits = 0;
    Collision first;
    float load = 0;  // newton seconds with which another body has pressed it down in the last step
    Ref<Collider> lastTrigger;
    // Runs at each enter, whether of a collision or of a trigger, and after the counts are
    // updated. It may destroy or switch off the object that is just being told.
    std::function<void()> onEnter;

    void OnCollisionEnter(const Collision& collision) override {
        // Only the first collision is kept, so later contacts cannot overwrite the impact that a
        // test examines.
        if (enters++ == 0) first = collision;
        if (onEnter) onEnter();
    }
    void OnCollisionStay(const Collision& collision) override {
        ++stays;
        // Contacts without a body, such as the ground, are left out, otherwise the ground's upward
        // push would replace the load. The impulse acts on this object, so a push from above has a
        // negative y and the sign is turned.
        if (collision.body) load = -collision.impulse.y;
    }
    void OnCollisionExit(const Collision&) override { ++exits; }
    void OnTriggerEnter(Collider& other) override {
        ++triggerEnters;
        lastTrigger = other;
        if (onEnter) onEnter();
    }
    void OnTriggerStay(Collider&) override { ++triggerStays; }
    void OnTriggerExit(Collider&) override { ++triggerExits; }
};

// Fifty steps make one second.
void Steps(TestWorld& world, int count) {
    for (int i = 0; i < count; ++i) world.Step(0.02);
}

TEST(Contact, TellsOfTheImpactFromBothSides) {
    TestWorld world;
    BoxCollider& ground = MakeGround();
    auto& groundListener = ground.gameObject.AddComponent<Listener>();
    // The crate is 1 m high, so its lower side falls 5 m to the ground at height 0. It arrives
    // after about 1 second with sqrt(2 * 9.81 * 5) = 9.9 m/s, and its mass of 2 makes that an
    // impulse of about 19.8.
    Body& crate = MakeCrate({0, 5.5f, 0}, 2);
    auto& listener = crate.gameObject.AddComponent<Listener>();
    listener.SetEnabled(false);  // a component that is switched off still receives contacts
    world.RunSeconds(3);
    ASSERT_EQ(listener.enters, 1);
    EXPECT_EQ(listener.exits, 0);
    // The bound is far below the number of steps that remain after the impact, because the stays
    // stop once the crate sleeps.
    EXPECT_GT(listener.stays, 20);
    const Collision& collision = listener.first;
    const float speed = std::sqrt(2 * 9.81f * 5);
    EXPECT_EQ(collision.collider, &ground);
    EXPECT_EQ(collision.ownBody, &crate);
    EXPECT_FALSE(collision.body);
    // The relative velocity is that of the other thing minus the own one: 0 - (-9.9) = +9.9 for
    // the crate. The ground is told the same impact with the opposite sign, and the normal is
    // turned round as well, so that it points towards the one who is told.
    EXPECT_NEAR(collision.relativeVelocity.y, speed, 0.3f);
    EXPECT_NEAR(collision.impulse.y, 2 * speed, 1);
    ASSERT_FALSE(collision.contacts.empty());
    EXPECT_NEAR(collision.contacts[0].normal.y, 1, 1e-3f);
    EXPECT_NEAR(collision.contacts[0].point.y, 0, 0.1f);

    ASSERT_EQ(groundListener.enters, 1);
    EXPECT_EQ(&groundListener.first.Object(), &crate.gameObject);
    EXPECT_NEAR(groundListener.first.relativeVelocity.y, -speed, 0.3f);
    EXPECT_NEAR(groundListener.first.contacts[0].normal.y, -1, 1e-3f);

    // At 5 m/s upwards the crate rises more than 0.4 m in five steps, which is enough to end the
    // contact for both sides.
    crate.SetVelocity({0, 5, 0});
    Steps(world, 5);
    EXPECT_EQ(listener.exits, 1);
    EXPECT_EQ(groundListener.exits, 1);
}

// A bottle that is thrown at a friend's car breaks, however fast the car comes.
TEST(Contact, TellsHowHardAThingMeetsAWallThatComesTowardsIt) {
    for (const float speed : {8.0f, 20.0f})
        for (int i = 0; i < 10; ++i) {
            SCOPED_TRACE(testing::Message() << speed << " m/s, try " << i);
            TestWorld world;
            // The start is shifted by 5 cm in each try, so that the meeting falls on different
            // moments within a step. At 20 m/s the two approach by (20 + 5) * 0.02 = 0.5 m in a
            // step, which is just the range that ten tries cover.
            Body& car = MakeBlock({0, 0, 3 + i * 0.05f}, {2, 2, 2}).gameObject.AddComponent<Body>();
            car.SetKinematic(true);
            Body& bottle = MakeCrate({0, 0, 0}, 1, {0.1f, 0.1f, 0.3f});
            bottle.SetVelocity({0, 0, 5});
            const auto& listener = bottle.gameObject.AddComponent<Listener>();
            for (int step = 0; step < 20; ++step) {
                // The car is kinematic and gets its speed only from being moved to a new place
                // before each step. The impact must still contain that speed.
                car.MoveTo(car.Position() + Vector3::Back * speed * 0.02f);
                world.Step(0.02);
            }
            ASSERT_GT(listener.enters, 0);
            // The car's velocity minus the bottle's, along z: -8 - 5 = -13 for the slow car and
            // -25 for the fast one. A bounce that is already included would give a different
            // value.
            EXPECT_NEAR(listener.first.relativeVelocity.z, -speed - 5, 0.3f);
        }
}

TEST(Contact, BodiesThatSleepHearNothingUntilOneOfThemWakes) {
    TestWorld world;
    MakeGround();
    Body &lower = MakeCrate({0, 0.5f, 0}), &upper = MakeCrate({0, 1.5f, 0});
    auto &carrier = lower.gameObject.AddComponent<Listener>(), &carried = upper.gameObject.AddComponent<Listener>();
    world.RunSeconds(3);
    ASSERT_TRUE(lower.IsSleeping() && upper.IsSleeping());
    // The impulse with which gravity loads the lower crate in one step, not a force. Hence the
    // factor 0.02.
    const float weight = upper.Mass() * 9.81f * 0.02f;
    EXPECT_NEAR(carrier.load, weight, weight / 10);
    const int heard = carrier.stays;
    Steps(world, 10);
    EXPECT_EQ(carrier.stays, heard);

    // A blow on the upper crate reaches the lower one in the same step, although both have slept until then.
    MakeCrate({0, 3.9f, 0}, 20).SetVelocity({0, -20, 0});
    // The heavy crate starts 1.4 m above the upper one and covers 0.4 m in a step, so it arrives
    // after about four steps. The loop goes step by step and ends at the blow, because the counts
    // below hold for just that step. The first enter of the upper crate was the lower one.
    for (int i = 0; i < 20 && carried.enters < 2; ++i) Steps(world, 1);
    ASSERT_EQ(carried.enters, 2);
    EXPECT_EQ(carrier.stays, heard + 2);  // of the ground and of the upper crate
    EXPECT_GT(carrier.load, 20 * weight);
    // Still the ground and the upper crate from the beginning: falling asleep and waking up
    // neither end a contact nor begin a new one.
    EXPECT_EQ(carrier.enters, 2);
    EXPECT_EQ(carrier.exits + carried.exits, 0);

    lower.Sleep();
    upper.Sleep();
    Steps(world, 1);
    // Both crates sleep here, and yet the contact that is now forbidden must end with an exit in
    // the next step.
    Physics().IgnoreCollision(*lower.GetComponent<Collider>(), *upper.GetComponent<Collider>());
    Steps(world, 1);
    EXPECT_EQ(carrier.exits, 1);
}

TEST(Contact, ListenersOfAnObjectHearInTheirOrderUntilTheyAreRemoved) {
    TestWorld world;
    MakeGround();
    GameObject& crate = MakeCrate({0, 0.5f, 0}).gameObject;
    std::string heard;
    Listener* listeners[3];
    for (Listener*& listener : listeners) {
        listener = &crate.AddComponent<Listener>();
        // `listener` is a reference to an element of the array, so the distance of its address
        // from the start is its index: 0, 1 and 2 give a, b and c.
        listener->onEnter = [&heard, letter = char('a' + (&listener - listeners))] { heard += letter; };
    }
    // The middle one goes before the first contact, so its letter must be missing while the order
    // of the others stays.
    DestroyNow(*listeners[1]);
    Steps(world, 5);
    EXPECT_EQ(heard, "ac");
    DestroyNow(*listeners[0]);
    const int stays = listeners[2]->stays;
    Steps(world, 5);
    // One contact gives one stay in a step. A listener that was skipped or told twice after the
    // removal of the first would show up here.
    EXPECT_EQ(listeners[2]->stays, stays + 5);
}

TEST(Contact, ReachesTheObjectsOfCollidersAndBodies) {
    TestWorld world;
    MakeGround();
    auto& car = GameObject::Create("car");
    car.GetTransform().SetPosition({0, 0.52f, 0});
    auto& bumper = GameObject::Create("bumper", &car.GetTransform());
    bumper.AddComponent<BoxCollider>();
    auto& roof = GameObject::Create("roof", &car.GetTransform());
    roof.GetTransform().SetLocalPosition({0, 1, 0});
    roof.AddComponent<BoxCollider>();
    car.AddComponent<Body>();
    // The colliders sit on two children and the body on their parent. A contact of the bumper is
    // told to the bumper and to the car, but not to the roof, although that belongs to the same
    // body.
    Listener &onCar = car.AddComponent<Listener>(), &onBumper = bumper.AddComponent<Listener>(),
             &onRoof = roof.AddComponent<Listener>();
    Steps(world, 20);
    EXPECT_EQ(onCar.enters, 1);
    EXPECT_EQ(onBumper.enters, 1);
    EXPECT_EQ(onRoof.enters, 0);
    EXPECT_EQ(onBumper.first.ownCollider->gameObject.name, "bumper");
}

TEST(Contact, TriggersTellWhoComesAndGoes) {
    TestWorld world;
    BoxCollider& zone = MakeBlock({0, 0, 0}, {4, 4, 4});
    zone.SetTrigger(true);
    auto& inZone = zone.gameObject.AddComponent<Listener>();
    MakeBlock({1, 0, 0}, Vector3::One);  // a collider without a body does not set the trigger off
    Steps(world, 2);
    EXPECT_EQ(inZone.triggerEnters, 0);

    Body& ball = MakeBall({0, 3, 0});
    auto& onBall = ball.gameObject.AddComponent<Listener>();
    ball.SetUsesGravity(false);
    ball.SetVelocity({0, -10, 0});
    // Ten steps at 10 m/s take the ball 2 m down, from height 3 to height 1. The upper side of the
    // zone is at 2, so the ball is inside by then.
    Steps(world, 10);
    EXPECT_EQ(inZone.triggerEnters, 1);
    EXPECT_EQ(inZone.lastTrigger, ball.GetComponent<Collider>());
    EXPECT_EQ(onBall.triggerEnters, 1);
    EXPECT_EQ(onBall.lastTrigger, &zone);
    EXPECT_GT(ball.transform.Position().y, 0.5f) << "it goes through unhindered";
    ball.Sleep();
    const int stays = inZone.triggerStays;
    Steps(world, 10);
    // This differs from collisions, whose stays pause while the bodies sleep.
    EXPECT_EQ(inZone.triggerStays, stays + 10) << "every step, also asleep";
    ball.transform.SetPosition({0, 20, 0});
    Steps(world, 2);
    EXPECT_EQ(inZone.triggerExits, 1);
    EXPECT_EQ(inZone.enters, 0);

    // Kinematic bodies and characters set the trigger off, too.
    Body& kinematic = MakeCrate({0, 0, 0});
    kinematic.SetKinematic(true);
    Steps(world, 2);
    EXPECT_EQ(inZone.triggerEnters, 2);
    auto& walker = GameObject::Create("walker").AddComponent<CharacterController>();
    Steps(world, 2);
    // The walker is created at the origin and thus in the middle of the zone. A
    // CharacterController is itself the collider that the listener gets to see.
    EXPECT_EQ(inZone.triggerEnters, 3);
    EXPECT_EQ(inZone.lastTrigger, &walker);
    walker.Move({0, 0, 9});
    Steps(world, 2);
    // The ball and the walker have left, and the kinematic crate is still inside.
    EXPECT_EQ(inZone.triggerExits, 2);
}

TEST(Contact, ABodyMayHearOnlyOfTheTriggersOfOne) {
    TestWorld world;
    const auto makePerson = [](float x) -> Body& {
        Body& person = MakeCrate({x, 0, 0});
        person.SetKinematic(true);
        auto& reach = person.gameObject.AddChild("Reach").AddComponent<SphereCollider>();
        // A crate reaches 0.5 m from its middle and the reach 0.9 m, so two persons notice each
        // other up to a distance of 1.4 m. The hunter in the middle is 1.2 m from both others, but
        // these are 2.4 m apart.
        reach.SetRadius(0.9f);
        reach.SetTrigger(true);
        person.gameObject.AddComponent<Listener>();
        return person;
    };
    // Tells whether a trigger was felt since the last call, and sets the count back to zero, so
    // that each question covers only the steps since the one before.
    const auto hears = [](Body& person) { return std::exchange(person.GetComponent<Listener>()->triggerStays, 0) > 0; };
    Body &hunter = makePerson(0), &prey = makePerson(1.2f), &other = makePerson(-1.2f);
    // From here on the hunter hears only of the prey. The interest of the prey and of the other is
    // aimed at somebody out of reach, so the hunter, who is near, must not be reported to the
    // other.
    hunter.SetInterest(&prey.transform);
    prey.SetInterest(&other.transform);
    other.SetInterest(&prey.transform);
    Steps(world, 4);
    EXPECT_TRUE(hears(hunter));
    EXPECT_EQ(hunter.GetComponent<Listener>()->lastTrigger->GetBody(), &prey);
    EXPECT_FALSE(hears(other)) << "the prey is out of reach, and the hunter is nobody to him";
    // Without an interest a body hears of everybody again, here of the hunter.
    prey.SetInterest(nullptr);
    other.SetInterest(nullptr);
    Steps(world, 4);
    EXPECT_TRUE(hears(prey));
    EXPECT_TRUE(hears(other));

    // A sensor on a child hears of everybody, though the body's own interest is limited to one.
    auto& sensor = hunter.gameObject.AddChild("Sensor");
    sensor.AddComponent<SphereCollider>([](SphereCollider& zone) { zone.SetRadius(2); }).SetTrigger(true);
    auto& listener = sensor.AddComponent<Listener>();
    Steps(world, 4);
    EXPECT_TRUE(listener.lastTrigger);
    // Two persons with two colliders each, the crate and the reach: triggers notice other
    // triggers, too. The hunter's own crate and reach do not count.
    EXPECT_EQ(listener.triggerEnters, 4) << "both others, with their reach";
}

TEST(Contact, ATriggerOnABodyMovesWithIt) {
    TestWorld world;
    Body& drone = MakeBall({0, 0, 0}, 0.2f);
    drone.SetUsesGravity(false);
    auto& sensor = GameObject::Create("sensor", &drone.transform);
    sensor.GetTransform().SetLocalPosition({0, 0, 2});
    sensor.AddComponent<BoxCollider>().SetTrigger(true);
    auto& listener = sensor.AddComponent<Listener>();
    MakeBlock({0, 0, 5}, Vector3::One);
    Steps(world, 2);
    EXPECT_EQ(listener.triggerEnters, 0) << "not its own body";
    drone.SetVelocity({0, 0, 10});
    // At 0.2 m per step the middle of the sensor is at z = 3.8 after nine steps and at 4.6 after
    // thirteen. The near side of the block is at 4.5, so the contact begins in the last four
    // steps.
    Steps(world, 9);
    EXPECT_EQ(listener.triggerEnters, 0);
    Steps(world, 4);
    EXPECT_EQ(listener.triggerEnters, 1);
    // The sensor is part of the body, but as a trigger it must not slow it down.
    EXPECT_NEAR(drone.Velocity().z, 10, 1e-3f);
}

TEST(Contact, WhatIsSwitchedOffLeavesWithoutAnExit) {
    TestWorld world;
    BoxCollider& zone = MakeBlock({0, 0, 0}, {4, 4, 4});
    zone.SetTrigger(true);
    auto& listener = zone.gameObject.AddComponent<Listener>();
    Body& ball = MakeBall({0, 0, 0});
    ball.SetKinematic(true);
    auto* collider = ball.GetComponent<Collider>();
    int enters = 0;
    // Pairs of switching off and on again. The ball is destroyed in the last one, which therefore
    // has no way back and must stay at the end.
    const std::pair<std::function<void()>, std::function<void()>> ways[] = {
        {[&] { collider->SetEnabled(false); }, [&] { collider->SetEnabled(true); }},
        {[&] { ball.gameObject.SetActive(false); }, [&] { ball.gameObject.SetActive(true); }},
        {[&] { zone.SetEnabled(false); }, [&] { zone.SetEnabled(true); }},
        {[&] { Destroy(ball.gameObject); }, [] {}},
    };
    for (auto& [off, on] : ways) {
        Steps(world, 2);
        // After each return the ball counts as a newcomer, so there is one more enter per round.
        // That would fail if the old contact were remembered while one side was off.
        EXPECT_EQ(listener.triggerEnters, ++enters);
        off();
        Steps(world, 2);
        on();
    }
    EXPECT_EQ(listener.triggerExits, 0);
}

TEST(Contact, ObjectsMayDieInTheirOwnContacts) {
    TestWorld world;
    BoxCollider& ground = MakeGround();
    auto& groundListener = ground.gameObject.AddComponent<Listener>();
    int born = 0;
    for (int way = 0; way < 5; ++way) {
        std::vector<Ref<GameObject>> crates;
        for (int i = 0; i < 6; ++i) {
            // Neighbours are 0.9 m apart and alternately 1 m higher, so the crates, which are 1 m
            // wide, meet each other as well as the ground. Several contacts are thus under way
            // when the first object disappears.
            GameObject& object = MakeCrate({float(i) * 0.9f, 0.6f + float(i % 2), 0}).gameObject;
            crates.push_back(object);
            // `way` and `ref` are copied because the callback outlives this turn of the loops. The
            // reference becomes empty when its object dies, so it keeps nothing alive.
            object.AddComponent<Listener>().onEnter = [&, way, ref = Ref<GameObject>(object)] {
                switch (way) {
                    case 0: return DestroyNow(*ref);
                    case 1: return Destroy(*ref);
                    case 2: return ref->SetActive(false);
                    case 3:
                        // The first contact removes all six crates, including those whose own
                        // contacts may still be waiting to be told in this step.
                        for (auto& crate : crates)
                            if (crate) DestroyNow(*crate);
                        return;
                    default:
                        // New bodies are born in the middle of the telling. The count limits them
                        // to 19, and they have no listener, so they do not multiply further.
                        if (++born < 20) MakeCrate({0, 3, 0});
                        ref->GetComponent<BoxCollider>()->SetTrigger(true);
                        if (Body* body = ref->GetComponent<Body>()) DestroyNow(*body);
                }
            };
        }
        Steps(world, 100);
        // The last way only turns the collider into a trigger and takes the body away. The object
        // itself stays active and is therefore excepted.
        for (auto& crate : crates) EXPECT_TRUE(!crate || !crate->ActiveSelf() || way == 4) << way;
    }
    EXPECT_GT(groundListener.enters, 0);
}

TEST(Contact, PairsAndLayersCanPassThroughEachOther) {
    TestWorld world;
    PhysicsWorld& physics = Physics();
    MakeGround();
    // The table's top is at 1.5, so a crate that rests on it has its middle at 2. One that passes
    // through the table lies on the ground with its middle at 0.5. The heights below tell the two
    // cases apart.
    auto makeTower = [](float x, Collider*& table, Body*& crate) {
        table = &MakeBlock({x, 1, 0}, Vector3::One);
        crate = &MakeCrate({x, 2.01f, 0});
    };
    Collider *tables[3], *compoundTable;
    Body *crates[3], *compound;
    for (int i = 0; i < 3; ++i) makeTower(float(i) * 3, tables[i], crates[i]);
    makeTower(9, compoundTable, compound);
    auto& part = GameObject::Create("part", &compound->transform);
    part.AddComponent<BoxCollider>().SetSize({0.5f, 1, 0.5f});
    auto height = [](Body* body) { return body->transform.Position().y; };
    world.RunSeconds(2);
    for (Body* crate : crates) EXPECT_NEAR(height(crate), 2, 0.02f);

    physics.IgnoreCollision(*tables[0], *crates[0]->GetComponent<Collider>());
    tables[1]->gameObject.SetLayer(10);
    crates[1]->gameObject.SetLayer(29);
    physics.SetLayersCollide(10, 29, false);
    // Ignoring works between two colliders, not between bodies, so the crate's own box and the
    // added part must both be entered.
    for (Collider* collider : compound->GetComponentsInChildren<Collider>())
        physics.IgnoreCollision(*collider, *compoundTable);
    world.RunSeconds(2);
    EXPECT_NEAR(height(crates[0]), 0.5f, 0.02f);
    EXPECT_NEAR(height(crates[1]), 0.5f, 0.02f);
    EXPECT_NEAR(height(crates[2]), 2, 0.02f);
    EXPECT_NEAR(height(compound), 0.5f, 0.02f);

    // The crates are lifted above the tables before the next step. Otherwise they would overlap
    // the tables when the collisions come back, and be pushed out in some direction.
    crates[0]->transform.SetPosition({0, 2.1f, 0});
    physics.IgnoreCollision(*tables[0], *crates[0]->GetComponent<Collider>(), false);
    crates[1]->transform.SetPosition({3, 2.1f, 0});
    physics.SetLayersCollide(10, 29, true);
    // A single part of a body may still collide with what the other parts pass through.
    physics.IgnoreCollision(*part.GetComponent<Collider>(), *compoundTable, false);
    compound->transform.SetPosition({9, 2.1f, 0});
    world.RunSeconds(2);
    EXPECT_NEAR(height(crates[0]), 2, 0.02f);
    EXPECT_NEAR(height(crates[1]), 2, 0.02f);
    EXPECT_NEAR(height(compound), 2, 0.02f);
}

TEST(Contact, SomeLayersAreOnlyFelt) {
    TestWorld world;
    MakeGround();
    constexpr int planned = 18;
    // A mask with one bit per layer.
    feltLayers = 1u << planned;
    Body& crate = MakeCrate({0, 0.5f, 0}, 1);
    auto& felt = crate.gameObject.AddComponent<Listener>();
    const auto way = [&] { return crate.transform.Position().WithY(0).Length(); };
    // The ghost must not push the crate, whether it falls through it or is moved through it.
    Body& ghost = MakeCrate({0.3f, 3, 0}, 1000, {4, 1, 0.2f});
    ghost.gameObject.SetLayer(planned);
    world.RunSeconds(2);
    EXPECT_NEAR(ghost.transform.Position().y, 0.5f, 0.02f) << "it rests on the ground";
    // The ground and the ghost: the crate is told of the ghost although it is not pushed by it.
    EXPECT_EQ(felt.enters, 2);
    ghost.SetKinematic(true);
    for (int i = 0; i < 100; ++i) {
        // The ghost sweeps from z = -0.75 to 0.72 twice. The crate reaches from -0.5 to 0.5, so
        // the ghost passes through it completely.
        ghost.MoveTo({0.3f, 0.5f, 0.03f * float(i % 50 - 25)});
        Steps(world, 1);
    }
    EXPECT_LT(way(), 0.001f);

    // Thrown bodies and walking characters pass through the ghost.
    ghost.MoveTo({0, 0.5f, 5});
    Steps(world, 1);
    Body& ball = MakeBall({-1, 0.5f, 3}, 0.2f);
    // The ball covers 1.2 m in a step and the ghost is only 0.2 m thick. The continuous check
    // would find the ghost on the way, and must let the ball pass.
    ball.SetContinuous(true);
    ball.SetVelocity({0, 0, 60});
    auto& walker = GameObject::Create("Walker").AddComponent<CharacterController>();
    walker.transform.SetPosition({1, 1.1f, 4});
    for (int i = 0; i < 50; ++i) {
        walker.Move({0, 0, 0.05f});
        Steps(world, 1);
    }
    EXPECT_GT(ball.transform.Position().z, 10);
    // Fifty moves of 0.05 m make 2.5 m, from 4 to 6.5, and the ghost stands at 5 in between. A
    // walker who is held up would fall short.
    EXPECT_NEAR(walker.transform.Position().z, 6.5f, 0.01f);

    // Once the ghost is solid, it pushes the crate away.
    ghost.gameObject.SetLayer(0);
    ghost.transform.SetPosition({0, 0.5f, 0});
    world.RunSeconds(1);
    EXPECT_GT(way(), 0.5f);
}

// A shot stops at a runner's surface, which has moved aside in the next step.
TEST(Contact, ShotsTouchRunners) {
    constexpr float speed = 8, step = 0.02f;
    for (const bool isPlayer : {true, false}) {
        TestWorld world;
        GameObject& runner = GameObject::Create("Runner");
        // Both arrive at the origin after 1/6 second: the shot from 10 m at 60 m/s, the runner
        // from 8 / 6 = 1.33 m at 8 m/s. The shot flies 1.2 m in a step, more than the runner's
        // width of 0.7 m, so it needs the continuous check to meet him.
        runner.GetTransform().SetPosition({-speed / 6, 0, 0});
        if (isPlayer)
            runner.AddComponent<CharacterController>().SetRadius(0.35f);
        else
            runner.AddComponent<SphereCollider>().SetRadius(0.35f), runner.AddComponent<Body>().SetKinematic(true);
        Body& shot = MakeBall({0, 0, -10}, 0.06f, 0.02f);
        shot.SetUsesGravity(false);
        shot.SetContinuous(true);
        shot.SetVelocity({0, 0, 60});
        auto& felt = shot.gameObject.AddComponent<Listener>();
        for (int i = 0; i < 20; ++i) {
            runner.GetTransform().SetPosition(runner.GetTransform().Position() + Vector3(speed * step, 0, 0));
            Steps(world, 1);
        }
        // Exactly one: the touch must be told even though the runner is moved on before each step,
        // and it must not be told twice.
        EXPECT_EQ(felt.enters, 1) << isPlayer;
    }
}

TEST(Contact, MaterialsCombineFrictionAndBounce) {
    TestWorld world;
    using Combine = PhysicsMaterial::Combine;
    auto material = [](float friction, Combine frictionCombine, float bounciness, Combine bounceCombine) {
        auto made = std::make_shared<PhysicsMaterial>();
        made->dynamicFriction = made->staticFriction = friction;
        made->frictionCombine = frictionCombine;
        made->bounciness = bounciness;
        made->bounceCombine = bounceCombine;
        return made;
    };
    BoxCollider& ground = MakeGround();
    // The ground asks for the average, and the expected values follow the rule of the other
    // material, so any other rule must win against Average.
    ground.SetMaterial(material(0.2f, Combine::Average, 0.5f, Combine::Average));
    struct Case {
        Combine rule;
        float friction, bounce;  // expected for friction 0.2 on 0.6, and bounciness 0.5 on 0.9
    };
    // For example, Average gives (0.2 + 0.6) / 2 = 0.4 and (0.5 + 0.9) / 2 = 0.7, and Multiply
    // gives 0.2 * 0.6 = 0.12 and 0.5 * 0.9 = 0.45.
    for (auto [rule, friction, bounce] : {Case{Combine::Average, 0.4f, 0.7f}, Case{Combine::Minimum, 0.2f, 0.5f},
                                          Case{Combine::Multiply, 0.12f, 0.45f}, Case{Combine::Maximum, 0.6f, 0.9f}}) {
        Body& slider = MakeCrate({0, 0.25f, 0}, 1, {1, 0.5f, 1});
        slider.GetComponent<Collider>()->SetMaterial(material(0.6f, rule, 0, Combine::Minimum));
        slider.SetVelocity({5, 0, 0});
        world.RunSeconds(0.4);
        // Friction takes away friction * 9.81 m/s in each second. With 0.4 the slider goes from 5
        // to about 3.43 in 0.4 seconds, and even with 0.6 it is still sliding, so the formula
        // holds for each case.
        EXPECT_NEAR(slider.Velocity().x, 5 - friction * 9.81f * 0.4f, 0.25f) << int(rule);
        DestroyNow(slider.gameObject);

        Body& ball = MakeBall({0, 5.5f, 0});
        ball.GetComponent<Collider>()->SetMaterial(material(0.6f, rule, 0.9f, rule));
        float speed = 0;
        // Stops at the first upward speed, before gravity can use it up. The ball lands with about
        // 9.9 m/s, so a bounce of 0.7 should give about 6.9.
        world.RunUntil([&] { return (speed = ball.Velocity().y) > 0; }, 3);
        EXPECT_NEAR(speed, bounce * std::sqrt(2 * 9.81f * 5), 0.4f) << int(rule);
        DestroyNow(ball.gameObject);
    }
}

// A saved map or a player who leaves may put any number of things into one place.
TEST(Contact, OfAHeapInOneSpotOnlyAFewThingsArePushedApart) {
    const auto makeCart = [] {  // a body of six boxes
        GameObject& cart = GameObject::Create("cart");
        cart.GetTransform().SetPosition({0, 0.8f, 0});
        for (int i = 0; i < 6; ++i) {
            GameObject& part = GameObject::Create("part", &cart.GetTransform());
            // Four boxes form the lower layer and the last value of z adds no upper ones, so two
            // boxes lie on top at one end. The lowest side is 0.65 m below the cart's middle and
            // starts 0.15 m above the ground.
            part.GetTransform().SetLocalPosition(
                {float(i % 2) - 0.5f, float(i / 2 % 2) * 0.7f - 0.3f, float(i / 4) - 0.5f});
            part.AddComponent<BoxCollider>().SetSize({1, 0.7f, 1});
        }
        return Ref<Body>(cart.AddComponent<Body>());
    };
    TestWorld world;
    MakeGround();
    std::vector<Ref<Body>> carts;
    std::vector<Listener*> listeners;
    for (int i = 0; i < 100; ++i) {
        carts.push_back(makeCart());
        listeners.push_back(&carts.back()->gameObject.AddComponent<Listener>());
    }
    int before = 0, most = 0, asleep = 0;
    for (int step = 0; step < 500; ++step) {
        world.Step(0.02);
        int notices = 0;
        for (const Listener* each : listeners) notices += each->enters + each->stays;
        // The listeners count from the beginning, so the notices of one step are the new total
        // minus the previous one, which is replaced at the same time. A hundred carts form 100 *
        // 99 / 2 = 4950 pairs with 36 pairs of boxes each, 178200 in all, if nothing is limited.
        most = std::max(most, notices - std::exchange(before, notices));
    }
    EXPECT_LT(most, 6000) << "of two hundred thousand";
    for (const auto& cart : carts) {
        EXPECT_GT(cart->Position().y, 0.2f) << "it has sunk into the ground";
        asleep += cart->IsSleeping();
    }
    // A heap whose things kept pushing each other would never come to rest.
    EXPECT_GT(asleep, 70);
    // A crate that falls onto the heap later lands on it.
    const Vector3 top = carts[50]->Position();
    Body& late = MakeCrate(top + Vector3::Up * 4, 1, Vector3::One * 0.5f);
    world.RunSeconds(2);
    EXPECT_GT(late.Position().y, top.y + 0.3f);
}

// Number of pairs that the physics checks when `count` things lie in one spot.
int PairsInOneSpot(int count) {
    // Declared before the things, so it outlives them. The proxies point to the things, which is
    // why a deque holds them: its elements keep their addresses when it grows at the end.
    detail::Broadphase broadphase;
    std::deque<btCollisionObject> things;
    things.resize(size_t(count));
    for (btCollisionObject& thing : things) {
        thing.setUserIndex(int(detail::Role::Shape));
        thing.setCollisionFlags(0);  // a body that can be pushed
        // The same box for each thing, and a group and mask that let any two of them pair, so only
        // the broadphase's own limit can reduce the number.
        thing.setBroadphaseHandle(broadphase.createProxy({-1, -1, -1}, {1, 1, 1}, 0, &thing, 1, ~0, nullptr));
    }
    broadphase.calculateOverlappingPairs(nullptr);
    const int pairs = broadphase.getOverlappingPairCache()->getNumOverlappingPairs();
    for (btCollisionObject& thing : things) broadphase.destroyProxy(thing.getBroadphaseHandle(), nullptr);
    return pairs;
}

TEST(Contact, AHeapCostsAsMuchAsItHasThings) {
    EXPECT_EQ(PairsInOneSpot(60), 60 * 59 / 2) << "in a pile everybody meets everybody";
    // The bound grows with the count and not with its square: 1600 things may have fewer than
    // 160000 pairs, where everybody with everybody would make 1279200. For 100 things the bound is
    // not yet tight, as they have at most 4950.
    for (const int count : {100, 400, 1600}) EXPECT_LT(PairsInOneSpot(count), 100 * count);
}

// A lorry that carries hundreds of bottles must still collide with what stands in its way, although each thing gets
// only a limited number of pairs.
TEST(Contact, WhoCarriesHundredsOfThingsStillMeetsOthers) {
    detail::Broadphase broadphase;
    std::deque<btCollisionObject> things;
    const auto add = [&](btVector3 middle, btVector3 half) {
        btCollisionObject& thing = things.emplace_back();
        thing.setUserIndex(int(detail::Role::Shape));
        thing.setCollisionFlags(0);  // a body that can be pushed
        thing.setBroadphaseHandle(broadphase.createProxy(middle - half, middle + half, 0, &thing, 1, ~0, nullptr));
        return thing.getBroadphaseHandle();
    };
    btBroadphaseProxy* lorry = add({0, 0, 0}, {10, 1, 10});
    // A grid of 20 by 20 bottles whose lower sides are at height 1, level with the top of the
    // lorry, so each of them touches it.
    for (int i = 0; i < 400; ++i) add({float(i % 20) - 9.5f, 1.3f, float(i / 20) - 9.5f}, {0.3f, 0.3f, 0.3f});
    std::vector<btBroadphaseProxy*> others;
    // Four on either side, with their near sides at x = 11 and -11. The lorry ends at 10 and does
    // not touch them yet.
    for (int i = 0; i < 8; ++i) others.push_back(add({i < 4 ? 12.0f : -12.0f, 0, float(i % 4) * 5 - 7.5f}, {1, 1, 1}));
    // This first round lets the bottles take their pairs before the lorry reaches the others.
    // Widened to 11.5 it then overlaps all eight, and these pairs must be found although hundreds
    // exist already.
    broadphase.calculateOverlappingPairs(nullptr);
    broadphase.setAabb(lorry, {-11.5f, -1, -10}, {11.5f, 1, 10}, nullptr);
    broadphase.calculateOverlappingPairs(nullptr);
    for (btBroadphaseProxy* other : others) EXPECT_TRUE(broadphase.getOverlappingPairCache()->findPair(lorry, other));
    for (btCollisionObject& thing : things) broadphase.destroyProxy(thing.getBroadphaseHandle(), nullptr);
}

// Things in a heap may pass through each other, but never through the floor.
TEST(Contact, NothingInAHeapFallsThroughAFloorOfPlanks) {
    TestWorld world;
    for (int i = 0; i < 400; ++i) {
        // The planks lie edge to edge from -30 to 30 with their upper side at height 0. Each is a
        // body of its own, so the floor is not one big thing but hundreds that compete with the
        // heap for pairs.
        Body& plank = MakeCrate({float(i % 20) * 3 - 28.5f, -0.1f, float(i / 20) * 3 - 28.5f}, 5, {3, 0.2f, 3});
        plank.SetKinematic(true);
    }
    std::vector<Ref<Body>> crates;
    for (int i = 0; i < 300; ++i) crates.emplace_back(MakeCrate({0, 0.6f, 0}));
    world.RunSeconds(10);
    int lying = 0;
    for (const auto& crate : crates) {
        const Vector3 place = crate->Position();
        // The floor ends at 30, and a crate this near to the edge or beyond it says nothing about
        // the planks.
        if (std::max(std::abs(place.x), std::abs(place.z)) > 29) continue;  // the crate was thrown off the floor
        EXPECT_GT(place.y, 0.2f);
        lying += crate->IsSleeping();
    }
    EXPECT_GT(lying, 200);
    // Crates that leave the heap collide with each other again.
    MakeBlock({0, 20, 0}, {6, 1, 6});
    for (int i = 0; i < 2; ++i) {
        // The block's top is at 20.5. The first crate is put down on it with its middle at 21, and
        // the second starts at 23 and falls onto the first, which leaves it at 22. If the two
        // still passed through each other, it would end at 21.
        crates[size_t(i)]->transform.SetPose({0, 21 + float(i) * 2, 0}, Quaternion::Identity);
        // The speed from the heap would otherwise carry the crates off the block.
        crates[size_t(i)]->SetVelocity({});
        crates[size_t(i)]->SetAngularVelocity({});
    }
    world.RunSeconds(2);
    EXPECT_NEAR(crates[1]->Position().y, 22, 0.05f);
}

// Only large heaps stay together: a few crates in one spot are pushed apart.
TEST(Contact, ThreeCratesInOneSpotComeApart) {
    TestWorld world;
    MakeGround();
    std::vector<Ref<Body>> crates;
    for (int i = 0; i < 3; ++i) crates.emplace_back(MakeCrate({0, 0.5f, 0}));
    world.RunSeconds(6);
    for (const auto& crate : crates)
        for (const auto& other : crates)
            if (crate != other) {
                // The crates are 1 m wide, so this distance means that hardly any overlap is left.
                // Sideways or on top of each other is equally good.
                EXPECT_GT(Vector3::Distance(crate->Position(), other->Position()), 0.95f);
            }
}

}  // namespace
}  // namespace game
