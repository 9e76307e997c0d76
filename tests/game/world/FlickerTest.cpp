#include "support/Flicker.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/render/Model.h"
#include "game/world/EachMap.h"
#include "support/TestWorld.h"

namespace game {
namespace {

void ExpectNone(const std::vector<MeshRenderer*>& shown, const std::string& where, float smallest = 0) {
    for (const Flicker& each : FindFlicker(shown))
        if (each.area > smallest && each.facing.y > -0.99f)  // nobody looks at things from straight below
            ADD_FAILURE() << where << ": " << each.things << " flicker at " << each.place.x << ", " << each.place.y
                          << ", " << each.place.z << ", seen from " << each.facing.x << ", " << each.facing.y << ", "
                          << each.facing.z << ": " << each.colors << ", " << each.area << " square metres";
}

TEST(Flicker, IsFoundWhereTwoColoursShareAPlane) {
    // Each solid is an object of its own: within one model none would share a plane.
    const auto countIn = [](std::initializer_list<const char*> solids) {
        TestWorld world;
        std::vector<std::string> problems;
        for (const std::string solid : solids)
            BuildModel(Model::Parse(solid, "{\"solids\": [{" + solid + ", \"edge\": 0}]}", problems),
                       GameObject::Create("Thing"));
        return FindFlicker(FindComponents<MeshRenderer>()).size();
    };
    const char *wall = R"("box": [2, 3, 0.2], "color": "white")", *picture = R"("box": [1, 1, 0.2], "color": "red")";
    EXPECT_GT(countIn({wall, picture}), 0u);
    EXPECT_EQ(countIn({wall, R"("box": [1, 1, 0.2], "color": "white")"}), 0u);
    EXPECT_EQ(countIn({wall, R"("box": [1, 1, 0.22], "color": "red")"}), 0u);
    EXPECT_EQ(countIn({wall, picture, R"("box": [1.2, 1.2, 0.3], "color": "blue")"}), 0u) << "a third one covers it";
}

TEST(Flicker, IsInNoModel) {
    TestWorld world;
    const std::filesystem::path root = Files::Asset("models");
    for (const auto& file : std::filesystem::recursive_directory_iterator(root)) {
        if (file.path().extension() != ".json") continue;
        const std::string name = file.path().lexically_relative(root).replace_extension().generic_string();
        if (name.starts_with("people/")) continue;  // parts of people are put together elsewhere
        GameObject& object = GameObject::Create(name);
        BuildModel(name, object);
        ExpectNone(object.GetComponentsInChildren<MeshRenderer>(), name);
        DestroyNow(object);
    }
}

TEST_P(EachMap, DoesNotFlicker) {
    const std::string& map = GetParam();
    TestWorld world;
    SetUpCollisionLayers();
    GetScenes().LoadNow(map);
    constexpr float hand = 0.04f;  // square metres; smaller spots are not noticed on the ledge of a house
    ExpectNone(GameObject::Find("Map")->GetComponentsInChildren<MeshRenderer>(), map, hand);
}

}  // namespace
}  // namespace game
