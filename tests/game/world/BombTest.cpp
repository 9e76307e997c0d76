/*
 * Sets off bombs and rockets and checks whom they hurt, what they throw and that they end.
 * Explosion only starts a blast, which then grows from frame to frame until the bomb is destroyed,
 * so the cases let time run between the call and the checks. Bombs come from MakeBomb or from the
 * catalogue's templates, and a Ref that has turned false shows that one is gone. Rockets are
 * different: they go back to a pool and have to be as good as new on their next flight.
 */
#include "world/Bomb.h"

#include <gtest/gtest.h>

#include "actors/CombatActorHealth.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/SphereCollider.h"
#include "game/actors/ActorWorld.h"
#include "weapons/Pool.h"
#include "world/Rocket.h"

using namespace engine;
using namespace game;

// Builds a bomb with just what a blast needs. With the default radius of 5 and speed of 20 the
// blast is fully grown after 5 / 20 = 0.25 seconds. The bomb destroys itself when it is done, so a
// caller that looks at it afterwards has to hold it in a Ref.
static Bomb& MakeBomb(Vector3 place, float radius = 5, float speed = 20) {
    auto& object = GameObject::Create("Bomb");
    object.GetTransform().SetPosition(place);
    object.SetLayer(Layer::GravyGunObject);
    object.SetTag("Bombs");
    auto& solid = object.AddComponent<SphereCollider>();
    auto& bomb = object.AddComponent<Bomb>();
    bomb.colliders = {solid};
    bomb.rotateOnFall = false;
    bomb.explosiveRadius = radius;
    bomb.explosiveSpeed = speed;
    bomb.damage = 30;
    return bomb;
}

static Body& MakeCrate(Vector3 place) {
    auto& object = GameObject::Create("Bone");
    object.GetTransform().SetPosition(place);
    object.SetLayer(Layer::Ragdoll);
    object.AddComponent<BoxCollider>();
    auto& body = object.AddComponent<Body>();
    // Without gravity the crate hangs still, so any speed it shows later comes from the blast.
    body.SetUsesGravity(false);
    return body;
}

TEST(Bomb, TheBlastGrowsAndHitsEverythingOnce) {
    ActorWorld world;
    const auto spawn = [&](float x) -> CombatActorBase& {
        return world.Spawn(GameObjectType::CameraMan, {x, 0, 0}, TypeOfActor::Enemies);
    };
    // Distances of 1, 4 and 9 metres against a radius of 4.5: the first two are within reach, the
    // third is not.
    auto &near = spawn(1), &far = spawn(4), &beyond = spawn(9);
    const Ref<Body> crate(MakeCrate({0, 1, 2}));
    world.RunFrames(3);
    const float full = near.health->currentHp;
    const Ref<Bomb> bomb(MakeBomb({0, 0.5f, 0}, 4.5f));
    world.RunFrames(2);
    bomb->Explosion(Vector3::Up);
    bomb->Explosion(Vector3::Up);  // ignored, as the bomb has gone off already
    // At speed 20 the blast is 2 metres wide after 0.1 seconds, past the actor at 1 metre but
    // short of the one at 4. It reaches its full 4.5 metres after 0.225 seconds, within the next
    // wait.
    world.RunRealSeconds(0.1);
    EXPECT_EQ(near.health->currentHp, full - 30);
    EXPECT_EQ(far.health->currentHp, full);
    world.RunRealSeconds(0.4);
    // The near actor stays inside the blast while it grows on, yet must not be hurt a second time.
    EXPECT_EQ(near.health->currentHp, full - 30);
    EXPECT_EQ(far.health->currentHp, full - 30);
    EXPECT_EQ(beyond.health->currentHp, full);
    // The crate stands on the z axis, so being pushed away from the bomb means speed along +z.
    EXPECT_GT(crate->Velocity().z, 1);
    EXPECT_FALSE(bomb);
}

// Speed of the actor's fastest limb during the next half second, in metres a second.
static float FlightOf(ActorWorld& world, CombatActorBase& actor) {
    float fastest = 0;
    for (int frame = 0; frame < 30; ++frame) {
        world.RunFrames(1);
        // Goes through the limbs of the ragdoll after each frame and keeps the highest speed,
        // since the peak may last only a moment.
        for (const auto& limb : actor.interactableGravyObject->qelRagdoll->rigidBodies)
            fastest = std::max(fastest, limb->Velocity().Length());
    }
    return fastest;
}

TEST(Bomb, HurtsAndThrowsPeopleButNotThroughTheSky) {
    ActorWorld world;
    // Runs once for a person on his feet and once for one who already lies as a ragdoll; both have
    // to be thrown and hurt alike.
    for (const bool fallen : {false, true}) {
        auto& person = world.Spawn(GameObjectType::CameraMan, {2, 0, 0}, TypeOfActor::Enemies);
        world.RunRealSeconds(1);
        if (fallen) person.interactableGravyObject->ActivatRagdoll();
        world.RunRealSeconds(0.5);
        ASSERT_EQ(person.Ragdoll()->IsRagdolled(), fallen);
        const float full = person.health->currentHp;
        // At speed 60 the blast passes the person, 2 metres away, after about 0.03 seconds, so the
        // whole push falls into the half second that FlightOf watches.
        Bomb& bomb = MakeBomb({0, 0.5f, 0}, 7, 60);
        bomb.explosionForce = 600;
        world.RunFrames(2);
        bomb.Explosion(Vector3::Up);
        const float speed = FlightOf(world, person);
        EXPECT_GT(speed, 4) << fallen;
        // The upper bound keeps people in the scene: at 30 metres a second straight up, a body
        // would climb about 46 metres under ordinary gravity.
        EXPECT_LT(speed, 30) << fallen;
        EXPECT_EQ(person.health->currentHp, full - 30) << fallen;
        // Clears the place for the next person, who is spawned at the same spot.
        Destroy(person.gameObject);
        world.RunFrames(2);
    }
}

TEST(Bomb, WhomItKillsLiesWhereHeFell) {
    ActorWorld world;
    for (const auto type : {GameObjectType::CameraMan, GameObjectType::ToiletSoldier}) {
        auto& victim = world.Spawn(type, {1.5f, 0, 0}, TypeOfActor::Enemies);
        Bomb& bomb = MakeBomb({0, 0.5f, 0});
        // Far more than needed to kill, so the blast hits an actor who dies from it.
        bomb.damage = 1000;
        world.RunFrames(2);
        bomb.Explosion(Vector3::Up);
        world.RunRealSeconds(2);
        EXPECT_TRUE(victim.dead);
        // The body must still be there after two seconds and must not have sunk through the
        // ground, which lies at height 0.
        EXPECT_GT(victim.transform.Position().y, -0.5f) << NameOf(type);
        DestroyNow(victim.gameObject);
    }
}

TEST(Bomb, TheCatalogueHasNoDuds) {
    ActorWorld world;
    for (const CatalogueChapter& chapter : LoadCatalogue()) {
        if (chapter.chapter != ChapterType::Bombs) continue;
        for (const auto& [type, row] : chapter.rows) {
            if (type == GameObjectType::Cauldron || type == GameObjectType::StickyRocket) continue;
            const GameObject* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            // Makes a copy of the template at the given height above the origin. The Ref lets the
            // caller see whether the copy has blown itself up.
            const auto drop = [&](float height) {
                const Pose pose{{0, height, 0}, {}};
                return Ref<GameObject>(Instantiate(*original, nullptr, &pose));
            };
            // Half a metre is like putting the bomb down: it lands at about 3 metres a second and
            // must stay whole.
            const auto placed = drop(0.5f);
            world.RunRealSeconds(2);
            EXPECT_TRUE(placed) << row.type << " goes off when it is put down";
            if (placed) Destroy(*placed);
            world.RunFrames(2);
            // From 25 metres it lands after about 2.3 seconds at some 22 metres a second, which
            // leaves the blast well over a second to finish before the check.
            const auto dropped = drop(25);
            world.RunRealSeconds(4);
            EXPECT_FALSE(dropped) << row.type << " survives a fall";
            if (dropped) Destroy(*dropped);
            world.RunFrames(2);
        }
    }
}

TEST(Bomb, EndsWhateverItsRadiusAndSpeed) {
    ActorWorld world;
    // A speed of 0 or -3 would never carry the blast out to its radius, and a radius of 0 leaves
    // it nothing to grow to. The bomb has to end within a second in these cases too.
    for (const auto& [radius, speed] : {std::pair(2.3f, 20.0f), {5.0f, 0.0f}, {5.0f, -3.0f}, {0.0f, 10.0f}}) {
        const Ref<Bomb> bomb(MakeBomb({0, 20, 0}, radius, speed));
        world.RunFrames(2);
        bomb->Explosion(Vector3::Up);
        world.RunRealSeconds(1);
        EXPECT_FALSE(bomb) << radius << " " << speed;
    }
}

TEST(Bomb, OneSetsOffTheNext) {
    ActorWorld world;
    // Neighbours are 4 metres apart and the radius is 5, so the first bomb reaches the second but
    // not the third at 8 metres, which only the second can set off. The lonely one is 12 metres
    // from the third.
    const Ref<Bomb> first(MakeBomb({0, 1, 0})), second(MakeBomb({4, 1, 0})), third(MakeBomb({8, 1, 0}));
    const Ref<Bomb> lonely(MakeBomb({20, 1, 0}));
    world.RunFrames(2);
    first->Explosion(Vector3::Up);
    world.RunRealSeconds(2);
    EXPECT_FALSE(first || second || third);
    EXPECT_TRUE(lonely);
}

TEST(Bomb, BurnsUntilItBurstsOrTheFireIsGone) {
    ActorWorld world;
    const Ref<Bomb> dry(MakeBomb({0, 1, 0})), wet(MakeBomb({30, 1, 0}));
    // The only difference in kind between the two: both catch fire, but just the burnable one
    // bursts.
    dry->burnable = true;
    world.RunFrames(2);
    // One short of the 50 it takes, so the single Burn after the next loop is the one that sets it
    // alight.
    for (int i = 0; i < 49; ++i) dry->Burn();
    EXPECT_FALSE(dry->burned);
    for (int i = 0; i < 50; ++i) wet->Burn();
    dry->Burn();
    EXPECT_TRUE(dry->burned && wet->burned);
    world.RunRealSeconds(1.8);
    // After 1.8 seconds the bomb must still exist with `active` unset; by 2.5 seconds it has to be
    // gone.
    EXPECT_FALSE(dry->active);
    world.RunRealSeconds(0.7);
    EXPECT_FALSE(dry);

    // A fire field around the wet bomb keeps it burning for as long as the field is there.
    auto& fire = GameObject::Create("Fire");
    fire.SetLayer(Layer::FireField);
    fire.GetTransform().SetPosition({30, 1, 0});
    fire.AddComponent<SphereCollider>().SetTrigger(true);
    world.RunRealSeconds(4);
    EXPECT_TRUE(wet->burned);
    Destroy(fire);
    world.RunRealSeconds(5.2);
    EXPECT_FALSE(wet->burned);
    // Going out restores the full count, so it takes 50 burns again to light it.
    EXPECT_EQ(wet->burnHp, 50);
}

TEST(Rocket, ComesBackToItsPoolAsNew) {
    ActorWorld world;
    auto& pool = GameObject::Create("Pool").AddComponent<Pool>([](Pool& made) {
        made.orig = Resources().Load<GameObject>("Prefabs/Weapons/Rocket");
        // With room for a single rocket the second flight has to use the one from the first, so
        // whatever the first left changed would show.
        made.capacity = 1;
    });
    for (int flight = 0; flight < 2; ++flight) {
        GameObject& object = pool.GetFromPool();
        auto& rocket = *object.GetComponent<Rocket>();
        // The rocket is detached and placed before it is activated, so that it starts its flight
        // from the right spot.
        object.GetTransform().SetParent(nullptr);
        object.GetTransform().SetPose({0, 3, 0}, Quaternion::LookRotation(Vector3::Down));
        object.SetActive(true);
        EXPECT_FALSE(rocket.active);
        EXPECT_TRUE(rocket.model->ActiveSelf());
        for (int i = 0; i < 60; ++i) rocket.Burn();
        world.RunRealSeconds(1);
        EXPECT_FALSE(object.ActiveSelf());
        EXPECT_EQ(pool.objects.size(), 1u);
    }
}

TEST(Rocket, LeavesNothingBehindIfItsShooterIsGone) {
    ActorWorld world;
    // Counts inactive objects too, so a rocket that was merely switched off would still be
    // noticed.
    const size_t before = FindComponents<Transform>(true).size();
    auto& pool = GameObject::Create("Pool").AddComponent<Pool>([](Pool& made) {
        made.orig = Resources().Load<GameObject>("Prefabs/Weapons/Rocket");
        made.capacity = 1;
    });
    GameObject& rocket = pool.GetFromPool();
    rocket.GetTransform().SetParent(nullptr);
    rocket.GetTransform().SetPose({0, 3, 0}, Quaternion::LookRotation(Vector3::Down));
    rocket.SetActive(true);
    // The rocket has been detached from the pool and outlives it, but now has nowhere to return to
    // and must clear itself away.
    Destroy(pool.gameObject);
    world.RunRealSeconds(12);
    EXPECT_EQ(FindComponents<Transform>(true).size(), before);
}

// The bombs of a heap go off one after the other, so that no step takes long.
TEST(Bomb, AHeapOfThemBurstsInTurn) {
    ActorWorld world;
    constexpr int count = 300;
    std::vector<Ref<Bomb>> bombs;
    // The bombs share one spot, so each is within reach of the others. At speed 300 a blast is
    // fully grown after 5 / 300 seconds, about one frame.
    for (int i = 0; i < count; ++i) bombs.emplace_back(MakeBomb({0, 0.5f, 0}, 5, 300));
    world.RunFrames(2);
    const auto left = [&] { return int(std::ranges::count_if(bombs, [](const auto& bomb) { return bool(bomb); })); };
    bombs[0]->Explosion(Vector3::Up);
    int most = 0, before = count;
    // Allows one frame for each bomb, which also ends the loop if some never go off.
    for (int frame = 0; frame < count && before > 0; ++frame) {
        world.RunFrames(1);
        const int now = left();
        most = std::max(most, before - std::exchange(before, now));
    }
    EXPECT_EQ(before, 0) << "are left";
    EXPECT_LT(most, 150);
}
