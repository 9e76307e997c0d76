#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Things.h"
#include "engine/render/Solids.h"
#include "support/TestWorld.h"

namespace game {
namespace {

// A tent along z: 2 wide, 1 high, 4 long, open below.
MeshRef MakeTent() {
    auto mesh = std::make_shared<Mesh>();
    mesh->vertices = {{-1, 0, -2}, {0, 1, -2}, {1, 0, -2}, {-1, 0, 2}, {0, 1, 2}, {1, 0, 2}};
    mesh->triangles = {0, 3, 1, 3, 4, 1, 1, 4, 2, 4, 5, 2};
    return mesh;
}

TEST(Query, RaysMeetEveryKindOfShape) {
    TestWorld world;
    struct Case {
        const char* name;
        std::function<Collider*(GameObject&)> make;
        Ray ray;
        float distance;  // metres to the hit; -1 if the ray misses
        Vector3 normal;
    };
    auto box = [](GameObject& object) { return &object.AddComponent<BoxCollider>(); };
    auto ball = [](GameObject& object) { return &object.AddComponent<SphereCollider>(); };
    auto capsule = [](GameObject& object) { return &object.AddComponent<CapsuleCollider>(); };
    auto lying = [](GameObject& object) {
        auto& capsule = object.AddComponent<CapsuleCollider>();
        capsule.SetAxis(2);
        return &capsule;
    };
    auto tent = [](GameObject& object) {
        auto& collider = object.AddComponent<MeshCollider>();
        collider.SetMesh(MakeTent());
        return &collider;
    };
    auto hull = [&](GameObject& object) {
        auto* collider = tent(object);
        collider->SetConvex(true);
        return collider;
    };
    const float slant = std::sqrt(0.5f);
    const Vector3 down = Vector3::Down, ahead = Vector3::Forward;
    for (const Case& test : {
             Case{"box", box, {{0, 5, 0}, down}, 4.5f, {0, 1, 0}},
             Case{"box from inside", box, {{0, 0.2f, 0}, down}, -1, {}},
             Case{"box passed", box, {{0.51f, 5, 0}, down}, -1, {}},
             Case{"ball", ball, {{0.3f, 5, 0}, down}, 4.6f, {0.6f, 0.8f, 0}},
             Case{"ball behind", ball, {{0, -5, 0}, down}, -1, {}},
             Case{"capsule's end", capsule, {{0, 5, 0}, down}, 4, {0, 1, 0}},
             Case{"capsule's side", capsule, {{0, 0.3f, -5}, ahead}, 4.5f, {0, 0, -1}},
             Case{"lying capsule", lying, {{0, 0, -5}, ahead}, 4, {0, 0, -1}},
             Case{"tent", tent, {{0.5f, 5, 0}, down}, 4.5f, {slant, slant, 0}},
             Case{"tent from below", tent, {{0.5f, -5, 0}, Vector3::Up}, -1, {}},
             Case{"hull from below", hull, {{0.5f, -5, 0}, Vector3::Up}, 5, {0, -1, 0}},
             Case{"hull", hull, {{0.5f, 5, 0}, down}, 4.5f, {slant, slant, 0}},
         }) {
        for (const Vector3 place : {Vector3::Zero, Vector3{700, 30, -900}}) {
            auto& object = GameObject::Create(test.name);
            object.GetTransform().SetPosition(place);
            Collider* collider = test.make(object);
            Ray ray = test.ray;
            ray.origin += place;
            const RaycastHit hit = Physics().Raycast(ray);
            EXPECT_EQ(bool(hit), test.distance >= 0) << test.name;
            if (hit) {
                EXPECT_EQ(hit.collider, collider);
                EXPECT_NEAR(hit.distance, test.distance, 1e-3f) << test.name;
                EXPECT_NEAR(Vector3::Distance(hit.normal, test.normal), 0, 1e-3f) << test.name;
                EXPECT_NEAR(Vector3::Distance(hit.point, ray.At(test.distance)), 0, 1e-3f) << test.name;
            }
            // A small sphere that is swept along the ray must hit the same shape at the same place.
            const RaycastHit swept = Physics().SphereCast(ray, 0.05f);
            if (test.distance >= 0) {
                EXPECT_EQ(swept.collider, collider) << test.name;
                EXPECT_LT(swept.distance, test.distance) << test.name;
                EXPECT_GT(swept.distance, test.distance - 0.08f) << test.name;
                EXPECT_NEAR(Vector3::Distance(swept.normal, test.normal), 0, 0.1f) << test.name;
            }
            DestroyNow(object);
        }
    }
}

// The middle of a ramp's bounds lies on its slope, where rounding errors must not turn the ramp inside out.
TEST(Query, RaysMeetTheSlopeOfARamp) {
    TestWorld world;
    for (float height = 0.5f; height < 4; height += 0.07f) {
        auto mesh = std::make_shared<Mesh>();
        mesh->Append(Solids::Wedge({2, height, 3.98f}, 0, -0.5f), {{0, height / 2, 0}, {}});
        auto& ramp = GameObject::Create("ramp").AddComponent<MeshCollider>();
        ramp.SetConvex(true);
        ramp.SetMesh(mesh);
        const RaycastHit hit = Physics().Raycast({{0.1f, 5, 0}, Vector3::Down});
        EXPECT_EQ(hit.collider, &ramp) << height;
        EXPECT_NEAR(hit.point.y, height / 2, 1e-3f) << height;
        DestroyNow(ramp.gameObject);
    }
}

TEST(Query, HitsAreSortedFilteredAndCapped) {
    TestWorld world;
    BoxCollider& far = MakeBlock({0, 0, 9}, Vector3::One);
    BoxCollider& trigger = MakeBlock({0, 0, 3}, Vector3::One);
    trigger.SetTrigger(true);
    Body& crate = MakeCrate({0, 0, 6});
    BoxCollider& debris = MakeBlock({0, 0, 12}, Vector3::One);
    debris.gameObject.SetLayer(2);
    const Collider& crateCollider = *crate.GetComponent<Collider>();
    const Ray ray{Vector3::Zero, Vector3::Forward * 5};
    auto colliders = [](const std::vector<RaycastHit>& hits) {
        std::vector<const Collider*> found;
        for (auto& hit : hits) found.push_back(hit.collider.Get());
        return found;
    };
    using Found = std::vector<const Collider*>;
    PhysicsWorld& physics = Physics();
    EXPECT_EQ(colliders(physics.RaycastAll(ray)), (Found{&trigger, &crateCollider, &far}));
    EXPECT_EQ(colliders(physics.RaycastAll(ray, 7)), (Found{&trigger, &crateCollider}));
    EXPECT_EQ(colliders(physics.RaycastAll(ray, 99, AllLayers, Triggers::Ignore)),
              (Found{&crateCollider, &far, &debris}));
    EXPECT_EQ(colliders(physics.RaycastAll(ray, 99, QueryLayers, Triggers::Usual, 1)), (Found{&trigger}));
    EXPECT_EQ(colliders(physics.SphereCastAll(ray, 0.2f, 99, 1u << 2)), (Found{&debris}));
    EXPECT_EQ(physics.Linecast({0, 0, 7}, {0, 0, 9}).collider, &far);
    EXPECT_FALSE(physics.Linecast({0, 0, 7}, {0, 0, 8}));

    physics.SetQueriesFindTriggers(false);
    const RaycastHit hit = physics.Raycast(ray);
    EXPECT_EQ(hit.body, &crate);
    EXPECT_EQ(&hit.Object(), &crate.gameObject);
    EXPECT_EQ(physics.Raycast(ray, 99, QueryLayers, Triggers::Include).collider, &trigger);
}

TEST(Query, SeesEveryPoseWrittenBefore) {
    TestWorld world;
    BoxCollider& wall = MakeBlock({0, 0, 5}, Vector3::One);
    auto& root = GameObject::Create("root");
    wall.transform.SetParent(&root.GetTransform());
    auto distance = [] { return Physics().Raycast({Vector3::Zero, Vector3::Forward}).distance; };
    EXPECT_NEAR(distance(), 4.5f, 1e-4f);
    for (int i = 1; i < 4; ++i) {  // the poses are written several times without being read in between
        root.GetTransform().SetPosition({0, 0, float(i)});
        EXPECT_NEAR(distance(), 4.5f + i, 1e-4f);
    }
    root.GetTransform().SetPosition({0, 0, 1});
    wall.transform.SetLocalScale({1, 1, 3});
    EXPECT_NEAR(distance(), 4.5f, 1e-4f);
    wall.SetSize({1, 1, 0.5f});
    EXPECT_NEAR(distance(), 5.25f, 1e-4f);
    wall.SetEnabled(false);
    EXPECT_EQ(distance(), 0);
    wall.SetEnabled(true);
    EXPECT_NEAR(distance(), 5.25f, 1e-4f);
    Body& body = root.AddComponent<Body>();
    body.SetUsesGravity(false);
    EXPECT_EQ(Physics().Raycast({Vector3::Zero, Vector3::Forward}).body, &body);
    root.GetTransform().SetPosition({0, 0, 2});
    EXPECT_NEAR(distance(), 6.25f, 1e-4f);
    body.SetVelocity({0, 0, 50});
    world.Step(0.02);
    EXPECT_NEAR(distance(), 7.25f, 1e-3f) << "also what the last step moved";
}

TEST(Query, OverlapsFindWhatTouches) {
    TestWorld world;
    BoxCollider& block = MakeBlock({0, 0, 0}, {2, 2, 2});
    Body& ball = MakeBall({3, 0, 0}, 1);
    auto& tent = GameObject::Create("tent").AddComponent<MeshCollider>();
    tent.SetMesh(MakeTent());
    tent.transform.SetPosition({0, 1, 0});
    const Collider& ballCollider = *ball.GetComponent<Collider>();
    using Found = std::vector<Collider*>;
    auto sorted = [](Found found) { return std::vector<const Collider*>(found.begin(), found.end()); };
    using Expected = std::vector<const Collider*>;
    PhysicsWorld& physics = Physics();
    EXPECT_EQ(sorted(physics.OverlapSphere({1.5f, 0, 0}, 0.6f)), (Expected{&block, &ballCollider}));
    EXPECT_EQ(sorted(physics.OverlapSphere({1.5f, 1.2f, 0}, 0.2f)), Expected{});
    EXPECT_EQ(sorted(physics.OverlapSphere({0, 0, 0}, 0.1f)), Expected{&block}) << "also from deep inside";
    EXPECT_EQ(sorted(physics.OverlapBox({0, 2, 0}, {0.5f, 0.5f, 0.5f})), Expected{&tent});
    // A long thin box reaches the block only in one of two directions.
    EXPECT_EQ(sorted(physics.OverlapBox({0, 0, -1.5f}, {0.05f, 0.05f, 0.9f})), Expected{&block});
    EXPECT_EQ(sorted(physics.OverlapBox({0, 0, -1.5f}, {0.05f, 0.05f, 0.9f}, Quaternion::Euler(0, 90, 0))), Expected{});
    EXPECT_EQ(sorted(physics.OverlapCapsule({-5, 0.5f, 0}, {5, 0.5f, 0}, 0.1f)), (Expected{&block, &ballCollider}));
    EXPECT_EQ(physics.OverlapCapsule({-5, 0, 0}, {5, 0, 0}, 0.1f, QueryLayers, Triggers::Usual, 1).size(), 1u);
}

TEST(Query, OfManyInOneSpotTheOldestAreFound) {
    TestWorld world;
    std::vector<Collider*> blocks;
    for (int i = 0; i < 200; ++i) blocks.push_back(&MakeBlock({float(i * 77 % 200) * 0.001f, 0, 0}, Vector3::One));
    for (const size_t most : {0, 1, 32, 199, 300}) {
        const auto found = Physics().OverlapSphere({}, 0.1f, QueryLayers, Triggers::Usual, most);
        EXPECT_EQ(found, std::vector(blocks.begin(), blocks.begin() + long(std::min(most, blocks.size())))) << most;
    }
}

// OverlapBox mostly compares corners and sides only, while Overlap always computes the full depth. Both must agree.
TEST(Query, OverlapsAgreeWithTheirDepth) {
    TestWorld world;
    BoxCollider& block = MakeBlock({0, 0, 0}, {2, 1, 3});
    auto& tent = GameObject::Create("tent").AddComponent<MeshCollider>();
    tent.SetConvex(true);
    tent.SetMesh(MakeTent());
    const Vector3 half{0.3f, 1, 0.5f}, slack = Vector3::One * 0.002f;
    BoxCollider &smaller = MakeBlock({50, 0, 0}, (half - slack) * 2),
                &larger = MakeBlock({60, 0, 0}, (half + slack) * 2);
    int together = 0, apart = 0;
    for (int i = 0; i < 2000; ++i) {
        const float turn = float(i);
        const Vector3 place{2.5f * std::sin(turn * 1.3f), 2 * std::sin(turn * 0.7f), 3 * std::sin(turn * 2.1f)};
        const Quaternion rotation = Quaternion::Euler(turn * 37, turn * 71, turn * 13);
        const auto found = Physics().OverlapBox(place, half, rotation);
        for (Collider* target : {static_cast<Collider*>(&block), static_cast<Collider*>(&tent)}) {
            Vector3 way;
            float depth = 0;
            const bool must = Physics().Overlap(smaller, {place, rotation}, *target, {}, way, depth);
            const bool may = Physics().Overlap(larger, {place, rotation}, *target, {}, way, depth);
            if (must != may) continue;  // the shapes only graze each other
            EXPECT_EQ(std::ranges::count(found, target), must) << i << " " << target->gameObject.name;
            ++(must ? together : apart);
        }
    }
    EXPECT_GT(std::min(together, apart), 300);
}

TEST(Query, CollidersOfTemplatesAnswerToo) {
    TestWorld world;
    auto& house = GameObject::CreateTemplate("house");
    house.GetTransform().SetLocalScale({2, 2, 2});
    auto& part = GameObject::Create("part", &house.GetTransform());
    part.GetTransform().SetLocalPosition({1, 0, 0});
    auto& box = part.AddComponent<BoxCollider>();
    EXPECT_EQ(box.GetBounds().center, (Vector3{2, 0, 0}));
    EXPECT_EQ(box.GetBounds().extents, (Vector3{1, 1, 1}));
    EXPECT_EQ(box.ClosestPoint({5, 0.5f, 0}), (Vector3{3, 0.5f, 0}));
    EXPECT_EQ(box.ClosestPoint({2.5f, 0.5f, 0}), (Vector3{2.5f, 0.5f, 0}));
    EXPECT_FALSE(Physics().Raycast({{2, 9, 0}, Vector3::Down})) << "it is no part of the world";

    BoxCollider& block = MakeBlock({0, 0, 0}, Vector3::One);
    Vector3 way;
    float depth = 0;
    ASSERT_TRUE(Physics().Overlap(box, {{0, 1.3f, 0}, {}}, block, {{0, 0, 0}, {}}, way, depth));
    EXPECT_NEAR(depth, 0.2f, 1e-3f);
    EXPECT_NEAR(Vector3::Distance(way, Vector3::Up), 0, 1e-3f);
    EXPECT_FALSE(Physics().Overlap(box, {{0, 1.6f, 0}, {}}, block, {{0, 0, 0}, {}}, way, depth));
    SphereCollider& ball = *MakeBall({0, 0, 0}).GetComponent<SphereCollider>();
    ASSERT_TRUE(Physics().Overlap(ball, {{0.8f, 0, 0}, {}}, block, {{0, 0, 0}, {}}, way, depth));
    EXPECT_NEAR(depth, 0.2f, 1e-3f);
    EXPECT_NEAR(Vector3::Distance(way, Vector3::Right), 0, 1e-3f);
}

TEST(Query, SurfacesAsTrianglesFaceOutwards) {
    TestWorld world;
    auto& object = GameObject::Create("shapes");
    object.GetTransform().SetPosition({3, 4, 5});
    object.GetTransform().SetEulerAngles({20, 30, 40});
    auto& hull = object.AddComponent<MeshCollider>();
    hull.SetMesh(MakeTent());
    hull.SetConvex(true);
    const std::pair<Collider*, float> shapes[] = {{&object.AddComponent<BoxCollider>(), 1.0f},
                                                  {&object.AddComponent<SphereCollider>(), 4 * Pi / 3 / 8},
                                                  {&object.AddComponent<CapsuleCollider>(), Pi / 6 + Pi / 4},
                                                  {&hull, 4.0f}};
    for (auto [collider, volume] : shapes) {
        std::vector<Vector3> vertices{{}};  // the lists may already hold other surfaces
        std::vector<uint32_t> triangles;
        collider->AppendTriangles(vertices, triangles);
        float sum = 0;
        const Vector3 middle = object.GetTransform().Position();
        for (size_t i = 0; i < triangles.size(); i += 3) {
            const Vector3 a = vertices[triangles[i]] - middle, b = vertices[triangles[i + 1]] - middle,
                          c = vertices[triangles[i + 2]] - middle;
            sum += Vector3::Dot(a, Vector3::Cross(b, c)) / 6;
        }
        EXPECT_NEAR(sum, volume, volume * 0.12f) << collider->Type().name;
    }
}

// Two corners of a triangle may be in one place, as at the tip of a cone, or all three may lie on a line.
TEST(Query, TrianglesMayBeThinAsALine) {
    TestWorld world;
    const Vector3 start, middle{1, 0, 0}, end{4, 0, 0};
    const Vector3 triangles[][3] = {{start, start, end},  {start, end, start},  {end, start, start},
                                    {start, middle, end}, {middle, start, end}, {start, end, middle},
                                    {end, end, end}};
    for (const auto& corners : triangles) {
        const size_t which = size_t(&corners - triangles);
        auto mesh = std::make_shared<Mesh>();
        mesh->vertices.assign(corners, corners + 3);
        mesh->triangles = {0, 1, 2};
        auto& line = GameObject::Create("Line").AddComponent<MeshCollider>();
        line.SetMesh(mesh);
        world.Step(0.02);
        const float from = which < 6 ? 0 : 4;
        for (const float x : {-2.0f, 0.0f, 0.5f, 2.5f, 4.0f, 7.0f}) {
            const Vector3 nearest{std::clamp(x, from, 4.0f), 0, 0};
            EXPECT_LT(Vector3::Distance(line.ClosestPoint({x, 2, 1}), nearest), 1e-4f) << which << " from " << x;
            const RaycastHit hit = Physics().SphereCast({{x, 3, 0}, Vector3::Down}, 0.5f, 10);
            EXPECT_EQ(bool(hit), nearest.x == x) << which << " from " << x;
            if (hit) {
                EXPECT_NEAR(hit.distance, 2.5f, 1e-3f);
            }
        }
        DestroyNow(line.gameObject);
    }
}

TEST(Query, MeshesCanChange) {
    TestWorld world;
    auto& object = GameObject::Create("tent");
    auto& tent = object.AddComponent<MeshCollider>();
    MeshRef mesh = MakeTent();
    tent.SetMesh(mesh);
    auto height = [] { return 5 - Physics().Raycast({{0.5f, 5, 0}, Vector3::Down}).distance; };
    EXPECT_NEAR(height(), 0.5f, 1e-4f);
    for (Vector3& vertex : mesh->vertices) vertex.y *= 3;
    mesh->Changed();
    world.Step(0.02);
    EXPECT_NEAR(height(), 1.5f, 1e-4f);
    object.GetTransform().SetLocalScale({-1, 1, 1});  // a mirrored mesh still faces up
    EXPECT_NEAR(height(), 1.5f, 1e-4f);
    tent.SetMesh(nullptr);
    EXPECT_FALSE(Physics().Raycast({{0.5f, 5, 0}, Vector3::Down}));
}

}  // namespace
}  // namespace game
