/*
 * Reads models written as JSON, builds them into game objects and checks the parts, meshes and
 * colliders that result. Model::Parse returns a model and adds its complaints to a list;
 * BuildModel then makes renderers, colliders and child objects from it, with ModelOptions for
 * scale and colours. Rows written in place go through Read or straight to Parse, while the last
 * two tests take model files by name.
 */
#include "engine/render/Model.h"

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "support/TestWorld.h"

using namespace engine;

static Model Read(std::string_view json) {
    std::vector<std::string> problems;
    Model model = Model::Parse("test", json, problems);
    // The message is evaluated only when the check fails, so an empty list is not indexed.
    EXPECT_TRUE(problems.empty()) << problems[0];
    return model;
}

TEST(Model, CopiesRowsAcrossMirrorsInRowsAndRings) {
    const Model model = Read(R"({"solids": [
        {"part": "WheelFrontRight", "wheel": [0.7, 0.2], "at": [0.8, 0.35, 1.2], "mirror": "xz"},
        {"part": "DoorLeft", "at": [-1, 1, 0], "turn": [0, 30, 0], "mirror": "x",
         "solids": [{"box": [0.1, 1, 2], "at": [0, 0, -1]}]},
        {"wedge": [1, 1, 2], "at": [0, 0.5, 3], "mirror": "z"},
        {"ball": 0.2, "at": [0, 2, 0], "repeat": 3, "step": [0, 0.5, 0]},
        {"ball": 0.2, "at": [1, 0, 0], "ring": 4}
    ]})");
    std::map<std::string, Pose> places;
    for (auto& part : model.parts) places[part.name] = part.place;
    EXPECT_EQ(places.at("WheelFrontLeft").position, Vector3(-0.8f, 0.35f, 1.2f));
    EXPECT_EQ(places.at("WheelBackRight").position, Vector3(0.8f, 0.35f, -1.2f));
    EXPECT_EQ(places.at("WheelBackLeft").position, Vector3(-0.8f, 0.35f, -1.2f));
    EXPECT_EQ(places.at("DoorRight").rotation, Quaternion::Euler(0, -30, 0));

    const auto& solids = model.parts[0].solids;
    // Rows without a part name land in the first part: two wedges, three balls in a row and four
    // in a ring.
    ASSERT_EQ(solids.size(), 2u + 3 + 4);
    // The ramp that rises forwards has a mirrored copy that rises backwards.
    const auto highest = [](const Mesh& mesh) { return *std::ranges::max_element(mesh.vertices, {}, &Vector3::y); };
    // The wedge is 2 long and centred at z = 3, so its upper edge lies at 3 + 1 = 4.
    EXPECT_NEAR(highest(solids[0].MakeMesh()).z, 4, 0.2f);
    EXPECT_NEAR(highest(solids[1].MakeMesh()).z, -4, 0.2f);
    // Solids keep the order of their rows, with copies in sequence. Index 4 is the third ball, at
    // 2 + 2 * 0.5 = 3, and index 6 is the second of the ring, a quarter turn on from (1, 0, 0).
    EXPECT_EQ(solids[4].place.position, Vector3(0, 3, 0));
    EXPECT_EQ(solids[6].place.position, Vector3(0, 0, -1));
}

TEST(Model, LeavesOutWhatIsWrongAndSaysSo) {
    const char* wrong[] = {
        R"({"box": [1, 0, 1]})",
        R"({"box": "large"})",
        R"({"bx": [1, 1, 1]})",
        R"({"box": 1, "color": "mauve"})",
        R"({"box": 1, "at": [1, 2]})",
        R"({"box": 1, "repeat": 1000000000, "step": [1, 0, 0]})",
        R"({"box": 1, "mirror": "y"})",
        R"({"lathe": [[1]]})",
        R"({"model": "test"})",
        R"([1])",
        R"("box")",
    };
    for (const char* row : wrong) {
        std::vector<std::string> problems;
        // The good ball shows that a bad row does not take its neighbours with it. The name
        // matters too: it makes the row with the model "test" refer to the very model being read.
        const Model model = Model::Parse("test", R"({"solids": [{"ball": 1}, )" + std::string(row) + "]}", problems);
        EXPECT_EQ(problems.size(), 1u) << row;
        EXPECT_EQ(model.parts[0].solids.size(), 1u) << row;
    }
    for (const char* file : {"", "{", "[]", R"({"solids": 3})", R"({"colors": {"red": "blue"}, "solids": []})",
                             R"({"solids": [{"box": 1, "pattern": "brciks"}]})"}) {
        std::vector<std::string> problems;
        Model::Parse("test", file, problems);
        EXPECT_EQ(problems.size(), 1u) << file;
    }
}

TEST(Model, BuildsOneMeshForWhatMovesTogetherAndCollidersOfItsShape) {
    TestWorld world;
    const Model model = Read(R"({"colors": {"main": "red", "edge": "main-"}, "solids": [
        {"box": [2, 1, 3], "at": [0, 0.5, 0], "turn": [0, 90, 0]},
        {"handle": [0.03, 0.3], "at": [0, 0.5, 1]},
        {"ball": 1, "at": [0, 3, 0], "color": "edge"},
        {"cylinder": [0.2, 2], "at": [0, 2, 0]},
        {"part": "Lid", "at": [0, 1, -1], "collider": "box", "solids": [
            {"box": [1, 0.1, 1], "at": [0, 0, 0.5]}, {"ball": 0.5, "at": [0, 0.25, 0.5], "glass": true}]}
    ]})");
    GameObject& object = GameObject::Create("Thing");
    object.SetLayer(20);
    ModelOptions options;
    options.scale = 2;
    BuildModel(model, object, options);

    EXPECT_EQ(object.GetComponents<MeshRenderer>().size(), 1u);
    const Mesh& mesh = *object.GetComponent<MeshRenderer>()->mesh;
    EXPECT_TRUE(mesh.partStarts.empty());
    // The ball is 1 across and centred at 3, so its top is at 3.5, which the scale doubles.
    EXPECT_NEAR(mesh.GetBounds().Max().y, 7, 0.01f);

    Transform& lid = *object.GetTransform().Find("Lid");
    EXPECT_EQ(lid.Position(), Vector3(0, 2, -2));
    EXPECT_EQ(lid.gameObject.Layer(), 20);
    const auto* lidRenderer = lid.GetComponent<MeshRenderer>();
    // Glass takes a material of its own, which comes after the opaque one.
    ASSERT_EQ(lidRenderer->materials.size(), 2u);
    EXPECT_TRUE(lidRenderer->materials[1]->transparent);
    // One box spans both solids, from the plate's underside at -0.05 to the ball's top at 0.5.
    EXPECT_NEAR(lid.GetComponent<BoxCollider>()->Size().y, (0.5f + 0.05f) * 2, 0.01f);

    // The handle gets no collider, and the box that is turned by 90 degrees still gets a plain box.
    ASSERT_EQ(object.GetComponents<Collider>().size(), 3u);
    // The quarter turn swaps x and z, so (2, 1, 3) becomes (3, 1, 2) before the scale doubles it.
    EXPECT_EQ(object.GetComponent<BoxCollider>()->Size(), Vector3(6, 2, 4));
    EXPECT_EQ(object.GetComponent<SphereCollider>()->Radius(), 1);
    EXPECT_EQ(object.GetComponent<SphereCollider>()->Center(), Vector3(0, 6, 0));
    EXPECT_TRUE(object.GetComponent<MeshCollider>()->IsConvex());
}

TEST(Model, IsOpenWhereItHasOpenings) {
    TestWorld world;
    // The trim is larger than the wall, but has no collider. The second wall is the mirror image of the first.
    const Model model = Read(R"({"solids": [
        {"box": [4, 3, 0.2], "at": [5, 1.5, 0], "openings": [[1, -0.35, 1.2, 2.3]], "mirror": "x"},
        {"box": [12, 4, 0.3], "at": [0, 2, 0], "grid": [2, 1, 0.1], "collider": "none"}
    ]})");
    GameObject& object = GameObject::Create("Walls");
    BuildModel(model, object);
    auto isOpen = [&](Vector3 place) {
        for (auto* box : object.GetComponents<BoxCollider>()) {
            // The centre can be compared with the place directly because the object is not moved
            // from the origin. Depth is ignored.
            const Vector3 away = place - box->Center();
            if (std::abs(away.x) < box->Size().x / 2 && std::abs(away.y) < box->Size().y / 2) return false;
        }
        return true;
    };
    // An opening is placed from the wall's centre, here x from 5.4 to 6.6 and y from 0 to 2.3. As
    // it reaches the floor, three boxes remain of each wall: one on either side and one above.
    EXPECT_EQ(object.GetComponents<Collider>().size(), 6u);
    for (float side : {-1.0f, 1.0f}) {
        EXPECT_TRUE(isOpen({6 * side, 1, 0}));
        EXPECT_FALSE(isOpen({4 * side, 1, 0}));
        EXPECT_FALSE(isOpen({6 * side, 2.6f, 0}));
    }
}

TEST(Model, IsRecolouredWithoutASecondModel) {
    TestWorld world;
    const Model model =
        Read(R"({"colors": {"main": "red", "edge": "main-"}, "solids": [{"ball": 1, "color": "edge"}]})");
    GameObject &first = GameObject::Create("1"), &second = GameObject::Create("2"), &third = GameObject::Create("3");
    ModelOptions blue;
    blue.colors["main"] = Color::Blue;
    BuildModel(model, first);
    BuildModel(model, second, blue);
    BuildModel(model, third, blue);
    auto mesh = [](GameObject& object) { return object.GetComponent<MeshRenderer>()->mesh; };
    EXPECT_EQ(mesh(first)->colors[0], *PaletteColor("red-"));
    // Only "main" is overridden, yet "edge" must follow, because it is defined as one shade step
    // from "main".
    EXPECT_EQ(mesh(second)->colors[0], Shade(Color::Blue, -1));
    EXPECT_EQ(mesh(second), mesh(third));
}

TEST(Model, ThingsStandWhereTheyLookAsIfTheyStood) {
    TestWorld world;
    GameObject& floor = GameObject::Create("Floor");
    floor.AddComponent<BoxCollider>([](BoxCollider& box) {
        box.SetCenter({0, -0.5f, 0});
        box.SetSize({200, 1, 200});
    });
    std::vector<GameObject*> things;
    for (const char* name : {"crate", "barrel", "barrel-toxic", "fridge", "bench", "sofa", "ball", "picture-monster"}) {
        GameObject& thing = GameObject::Create(name);
        // The floor's top is at y = 0, so each thing drops by 0.05, and the gaps of 5 keep them
        // from touching.
        thing.GetTransform().SetPosition({things.size() * 5.0f, 0.05f, 0});
        BuildModel(name, thing);
        thing.AddComponent<Body>([](Body& body) { body.SetMass(20); });
        things.push_back(&thing);
    }
    world.RunSeconds(2);
    for (GameObject* thing : things) {
        // A collider that ends above or below the model's origin would leave y off by that gap.
        // The next check allows a tilt of about 2.5 degrees.
        EXPECT_NEAR(thing->GetTransform().Position().y, 0, 0.03f) << thing->name;
        EXPECT_GT(thing->GetTransform().Up().y, 0.999f) << thing->name;
    }
}

TEST(Model, EveryFileIsSound) {
    TestWorld world;
    const std::string root = Files::Asset("models/").string();
    std::vector<Files::Path> folders{root};
    int models = 0;
    // The list grows while it is walked, which reaches folders at any depth. An index survives
    // when push_back moves the storage; an iterator would not.
    for (size_t i = 0; i < folders.size(); ++i) {
        for (auto& folder : Files::Folders(folders[i])) folders.push_back(folder);
        for (auto& path : Files::List(folders[i], ".json")) {
            // A file space/carrier.json below the root becomes "space/carrier", with forward
            // slashes on every platform.
            const std::string name = path.lexically_relative(root).replace_extension().generic_string();
            const ModelRef model = Model::Load(name);
            const size_t most = name == "space/carrier" ? 24000 : 12000;  // this model contains all ships
            EXPECT_LT(model->MakeMesh()->triangles.size() / 3, most) << name;
            ++models;
        }
    }
    // Without this, a wrong or empty folder would pass with nothing loaded.
    EXPECT_GT(models, 10);
    // Load is given no list for problems, so the log is searched for them instead.
    for (auto& entry : world.LogEntries()) EXPECT_LT(entry.kind, LogKind::Error) << entry.text;
}
