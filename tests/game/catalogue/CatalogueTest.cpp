#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <set>

#include "catalogue/Catalogue.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/base/Transform.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "online/lobby/Configuration.h"
#include "support/TestWorld.h"

namespace game {
namespace {

// Describes everything that can be seen of an object: shapes, colours and pictures.
std::string LooksOf(const GameObject& object) {
    std::string looks;
    auto add = [&](const auto& list) {
        const std::string_view bytes(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(list[0]));
        looks += std::to_string(std::hash<std::string_view>()(bytes)) + ' ';
    };
    for (const Renderer* renderer : object.GetComponentsInChildren<Renderer>(true)) {
        MeshRef mesh;
        if (auto* still = dynamic_cast<const MeshRenderer*>(renderer)) mesh = still->mesh;
        if (auto* skinned = dynamic_cast<const SkinnedMeshRenderer*>(renderer)) mesh = skinned->mesh;
        if (auto* picture = dynamic_cast<const SpriteRenderer*>(renderer)) add(picture->sprite->texture->Pixels());
        if (!mesh) continue;
        add(mesh->vertices);
        add(mesh->colors);
        for (const MaterialRef& material : renderer->materials)
            if (material->texture) add(material->texture->Pixels());
    }
    return looks;
}

TEST(Catalogue, EveryTypeIsSolidMovesAsItShouldAndLooksLikeNoOther) {
    TestWorld world;
    std::set<GameObjectType> seen;
    std::map<std::string, std::string> looks;
    for (const CatalogueChapter& chapter : LoadCatalogue()) {
        for (auto& [type, row] : chapter.rows) {
            const GameObject* made = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            ASSERT_TRUE(made) << row.type;
            EXPECT_EQ(made->name, row.type);
            EXPECT_TRUE(seen.insert(type).second) << row.type << " stands in two chapters";
            EXPECT_FALSE(made->GetComponentsInChildren<Collider>(true).empty()) << row.type;
            if (row.archetype != "morph") {
                EXPECT_TRUE(made->GetComponent<Body>()) << row.type;
            }
            const auto [other, isNew] = looks.emplace(LooksOf(*made), row.type);
            EXPECT_TRUE(isNew) << row.type << " looks like " << other->second;
        }
    }
    for (const LogEntry& entry : world.LogEntries()) EXPECT_EQ(entry.kind, LogKind::Info) << entry.text;
}

TEST(Catalogue, ThingsThatLandAskewComeToRestOnTheirFeetAndStandHoweverOftenTheyWake) {
    TestWorld world;
    GameObject::Create("Floor").AddComponent<BoxCollider>([](BoxCollider& box) {
        box.SetCenter({0, -0.5f, 0});
        box.SetSize({200, 1, 200});
    });
    std::vector<GameObject*> things;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (auto& [type, row] : chapter.rows) {
            if (row.archetype != "furniture" && row.archetype != "prop") continue;
            const GameObject* made = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            things.push_back(&Instantiate(*made,
                                          {things.size() % 12 * 10.0f - 60, 0.05f, things.size() / 12 * 12.0f - 60},
                                          Quaternion::Euler(0, 0, 3)));
        }
    ASSERT_GT(things.size(), 80u);
    for (double seconds : {2, 15}) {
        for (int i = 0; i < seconds * 2; ++i) {
            world.RunSeconds(0.5);
            for (GameObject* thing : things) thing->GetComponent<Body>()->WakeUp();
        }
        for (GameObject* thing : things) {
            EXPECT_GT(thing->GetTransform().Up().y, 0.99f) << thing->name;
            EXPECT_NEAR(thing->GetTransform().Position().y, 0, 0.03f) << thing->name;
        }
    }
}

TEST(Catalogue, RoundThingsLieLevelAndCanBeStacked) {
    TestWorld world;
    GameObject::Create("Floor").AddComponent<BoxCollider>([](BoxCollider& box) {
        box.SetCenter({0, -0.5f, 0});
        box.SetSize({50, 1, 50});
    });
    std::vector<GameObject*> things;
    for (const auto& [chapter, type, height] : {std::tuple(ChapterType::Downloadable, GameObjectType::Tire, 0.272f),
                                                {ChapterType::Buildings, GameObjectType::Trash, 0.855f}})
        for (int layer = 0; layer < 8; ++layer)
            things.push_back(&Instantiate(*Resources().Load<GameObject>(TemplatePath(chapter, type)),
                                          {height * 10, 0.02f + height * float(layer), 0}, {}));
    world.RunSeconds(10);
    for (const GameObject* thing : things) EXPECT_GT(thing->GetTransform().Up().y, 0.999f) << thing->name;
}

TEST(Catalogue, WhatFallsOnAFloorIsNotHeldInIt) {
    TestWorld world;
    GameObject::Create("Floor").AddComponent<BoxCollider>([](BoxCollider& box) {
        box.SetCenter({0, -0.1f, 0});
        box.SetSize({400, 0.2f, 400});
    });
    const auto* skateboard = Resources().Load<GameObject>(TemplatePath(ChapterType::Buildings, GameObjectType::Skate));
    std::vector<GameObject*> all;
    for (int i = 0; i < 100; ++i)
        all.push_back(&Instantiate(*skateboard, {float(i % 10) * 4 - 50, 1, float(i / 10) * 4 - 50},
                                   Quaternion::Euler(float(i * 37 % 360), float(i * 59 % 360), float(i * 83 % 360))));
    for (const GameObject* each : all) each->GetComponent<InteractableGravyObject>()->waitKinematic = true;
    world.RunSeconds(8);
    const auto isHeld = [](const GameObject* each) {
        return each->GetComponent<Collider>()->GetBounds().Min().y < -0.012f;
    };
    EXPECT_LE(std::ranges::count_if(all, isHeld), 3);
}

// When data of the game lacks a part, the log says so once and the game goes on.
TEST(Omissions, AreToldAndEndNothing) {
    TestWorld world;
    const auto add = [&](const char* name, const char* row) {
        Files::Write(Files::Root() / "pack" / (std::string(name) + ".template"),
                     std::string(R"({"kind": "object", "row": )") + row + "}");
        EXPECT_TRUE(ResourceFolder(Files::Root() / "pack").Load<GameObject>(name)) << name;
    };
    const struct {
        const char* what;
        std::function<void()> add;
    } cases[] = {
        {"Cracker never bursts", [&] { add("Cracker", R"({"archetype": "bomb", "model": "mine"})"); }},
        {"Nobody can fly Kite", [&] { add("Kite", R"({"archetype": "craft", "model": "plane"})"); }},
        {"two network views have the id 77: Gate and Bridge",
         [] {
             for (const char* name : {"Gate", "Bridge"}) GameObject::Create(name).AddComponent<NetworkView>().SetId(77);
         }},
        {"The game mode 99",
         [] {
             for (const auto& map : TarnwickOnline::Configuration::Data().Maps)
                 EXPECT_FALSE(map.IsOfferedIn(GameMode(99)));
         }},
    };
    for (const auto& omission : cases) {
        const size_t before = world.LogEntries().size();
        omission.add();
        world.RunFrames(2);
        ASSERT_EQ(world.LogEntries().size(), before + 1) << omission.what;
        EXPECT_TRUE(world.LogEntries().back().text.starts_with(omission.what)) << world.LogEntries().back().text;
    }
}

TEST(Catalogue, KeepsTheNumbersOfItsTypes) {
    EXPECT_EQ(int(GameObjectType::Piano), 704);
    EXPECT_EQ(int(GameObjectType::StickyRocket), 1203);
    EXPECT_EQ(int(GameObjectType::HuggyWuggyMorph), 1209);
    EXPECT_EQ(NameOf(ChapterType::Magic), "Magic");
    EXPECT_EQ(EnumFromName<GameObjectType>("WhiteCar"), GameObjectType::WhiteCar);
}

}  // namespace
}  // namespace game
