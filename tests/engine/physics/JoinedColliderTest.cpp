#include <gtest/gtest.h>

#include <algorithm>

#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/JoinedCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Things.h"
#include "support/TestWorld.h"

namespace game {
namespace {

// A room of 6 by 6 metres with a door towards -z, and a tent in its middle.
const std::vector<Bounds> room = {{{0, -0.1f, 0}, {3, 0.1f, 3}},     {{-3, 1.5f, 0}, {0.1f, 1.5f, 3}},
                                  {{3, 1.5f, 0}, {0.1f, 1.5f, 3}},   {{0, 1.5f, 3}, {3, 1.5f, 0.1f}},
                                  {{-2, 1.5f, -3}, {1, 1.5f, 0.1f}}, {{2, 1.5f, -3}, {1, 1.5f, 0.1f}},
                                  {{0, 2.75f, -3}, {1, 0.25f, 0.1f}}};

MeshRef MakeTentInRoom() {
    auto mesh = std::make_shared<Mesh>();
    mesh->vertices = {{-1, 0, -0.5f}, {0, 1, -0.5f}, {1, 0, -0.5f}, {-1, 0, 0.5f}, {0, 1, 0.5f}, {1, 0, 0.5f}};
    mesh->triangles = {0, 3, 1, 3, 4, 1, 1, 4, 2, 4, 5, 2};
    return mesh;
}

JoinedCollider& MakeRoom(Vector3 place, Quaternion rotation = {}, Vector3 scale = Vector3::One) {
    GameObject& object = GameObject::Create("Room");
    object.GetTransform().SetPose(place, rotation);
    object.GetTransform().SetLocalScale(scale);
    return object.AddComponent<JoinedCollider>([](JoinedCollider& walls) { walls.SetParts(room, {MakeTentInRoom()}); });
}

// Makes the same room of single colliders.
void MakeRoomOfPieces(Vector3 place, Quaternion rotation, Vector3 scale) {
    GameObject& object = GameObject::Create("Pieces");
    object.GetTransform().SetPose(place, rotation);
    object.GetTransform().SetLocalScale(scale);
    for (const Bounds& wall : room)
        object.AddComponent<BoxCollider>([&](BoxCollider& box) {
            box.SetCenter(wall.center);
            box.SetSize(wall.Size());
        });
    object.AddComponent<MeshCollider>([](MeshCollider& tent) {
        tent.SetConvex(true);
        tent.SetMesh(MakeTentInRoom());
    });
}

TEST(JoinedCollider, AnswersLikeItsPieces) {
    TestWorld world;
    const Vector3 apart{0, 0, 100};
    RandomSource random(5);
    for (const Vector3 scale : {Vector3::One, Vector3(2, 0.5f, 1)}) {
        const Quaternion turn = Quaternion::Euler(10, 35, 0);
        JoinedCollider& whole = MakeRoom({}, turn, scale);
        MakeRoomOfPieces(apart, turn, scale);
        const auto any = [&](float reach) {
            return Vector3(random.Range(-reach, reach), random.Range(-reach, reach), random.Range(-reach, reach));
        };
        int hits = 0, overlaps = 0;
        for (int i = 0; i < 400; ++i) {
            const Vector3 from = any(5), way = any(1).Normalized();
            const float radius = i % 2 ? 0.2f : 0;
            const RaycastHit hit = Physics().SphereCast({from, way}, radius, 8),
                             other = Physics().SphereCast({from + apart, way}, radius, 8);
            ASSERT_EQ(bool(hit), bool(other)) << i;
            if (hit) {
                ++hits;
                EXPECT_EQ(hit.collider, &whole);
                EXPECT_NEAR(hit.distance, other.distance, 1e-3f);
                EXPECT_LT(Vector3::Distance(hit.normal, other.normal), 0.01f) << i;
            }
            EXPECT_EQ(Physics().RaycastAll({from, way}, 8).size(), Physics().RaycastAll({from + apart, way}, 8).size());
            const bool reaches = !Physics().OverlapSphere(from, 0.4f).empty();
            overlaps += reaches;
            EXPECT_EQ(reaches, !Physics().OverlapSphere(from + apart, 0.4f).empty()) << i;
            EXPECT_EQ(Physics().OverlapBox(from, {0.3f, 0.2f, 0.4f}, turn).empty(),
                      Physics().OverlapBox(from + apart, {0.3f, 0.2f, 0.4f}, turn).empty());
            EXPECT_EQ(Vector3::Distance(whole.ClosestPoint(from), from) < 0.4f, reaches);
        }
        EXPECT_GT(hits, 50);
        EXPECT_GT(overlaps, 20);
        for (const char* name : {"Room", "Pieces"}) DestroyNow(*GameObject::Find(name));
    }
}

class Touching : public Component {
public:
    std::vector<Ref<Collider>> touched;
    void OnCollisionEnter(const Collision& collision) override { touched.push_back(collision.collider); }
};

TEST(JoinedCollider, TellsOfEachWallThatSomethingRunsInto) {
    TestWorld world;
    MakeRoom({});
    Body& crate = MakeCrate({0, 0.31f, -2}, 5, Vector3::One * 0.6f);
    auto& listener = crate.gameObject.AddComponent<Touching>();
    world.RunSeconds(1);
    EXPECT_EQ(listener.touched.size(), 1u) << "it lies on the floor";
    crate.SetVelocity({12, 0, 0});
    world.RunSeconds(2);
    EXPECT_GT(crate.transform.Position().x, 1);
    EXPECT_GE(listener.touched.size(), 2u) << "it has hit a wall";
}

// Two rooms of the same parts share their shapes in the physics world, so both are tried.
TEST(JoinedCollider, HoldsWhateverStandsInIt) {
    TestWorld world;
    JoinedCollider &here = MakeRoom({}), &there = MakeRoom({50, 0, 0}, Quaternion::Euler(0, 90, 0));
    for (JoinedCollider* each : {&here, &there}) {
        const Vector3 place = each->transform.Position();
        Body& crate = MakeCrate(place + each->transform.TransformDirection({2, 2, 2}), 5, Vector3::One * 0.6f);
        auto& listener = crate.gameObject.AddComponent<Touching>();
        // A body of two parts that ignores collisions with this room, and so falls through its floor.
        GameObject& ghost = GameObject::Create("Ghost");
        ghost.GetTransform().SetPosition(place + each->transform.TransformDirection({-2, 1, 2}));
        for (float side : {-0.2f, 0.2f})
            ghost.AddComponent<BoxCollider>([&](BoxCollider& box) {
                box.SetCenter({side, 0, 0});
                box.SetSize(Vector3::One * 0.3f);
            });
        Body& falling = ghost.AddComponent<Body>();
        for (Collider* part : ghost.GetComponents<Collider>()) Physics().IgnoreCollision(*part, *each);
        world.RunSeconds(2);
        EXPECT_NEAR(crate.transform.Position().y, 0.3f, 0.02f);
        EXPECT_TRUE(crate.IsSleeping());
        ASSERT_EQ(listener.touched.size(), 1u);
        EXPECT_EQ(listener.touched[0], each);
        EXPECT_LT(falling.transform.Position().y, -5);
    }
    // A character leaves the room by its door, and is stopped by the wall beside it.
    GameObject& walker = GameObject::Create("Walker");
    auto& character = walker.AddComponent<CharacterController>();
    for (const auto& [start, ends] : {std::pair{0.0f, -6.0f}, std::pair{-2.0f, -2.4f}}) {
        walker.GetTransform().SetPosition({start, 1.1f, -1.5f});
        for (int i = 0; i < 100; ++i) {
            character.SimpleMove({0, 0, -3});
            world.Step(0.02);
            if (walker.GetTransform().Position().z < -6) break;
        }
        EXPECT_NEAR(walker.GetTransform().Position().z, ends, 0.15f);
    }
}

}  // namespace
}  // namespace game
