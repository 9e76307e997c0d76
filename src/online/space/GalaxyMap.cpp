// Adds what only the space map has: its carrier with the hangar, missions, and what players find on the planets.

#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Light.h"
#include "engine/render/Palette.h"
#include "engine/render/WorldText.h"
#include "modes/MissionsController.h"
#include "online/play/LootArea.h"
#include "online/play/OnlineCombatActorBase.h"
#include "online/space/HangarLaunch.h"
#include "online/space/HangarShips.h"
#include "online/space/Planet.h"
#include "online/space/ShipGuns.h"
#include "online/vehicles/OrbitCamera.h"
#include "online/vehicles/effects/LightAnimator.h"

namespace game::TarnwickOnline {

namespace {

struct MissionData {
    struct Group {
        std::string kind;                    // name of the enemies' template, below Network/Prefabs
        std::vector<std::vector<float>> at;  // x, y, z of each enemy
        float scale = 1;

        RECORD_FIELDS(kind, at, scale)
    };
    std::string description;
    std::string planet;  // places are relative to it; empty: to the middle of the map
    std::vector<float> start;
    std::vector<Group> enemies;

    RECORD_FIELDS(description, planet, start, enemies)
};

Vector3 ToVector(const std::vector<float>& at) { return at.size() < 3 ? Vector3() : Vector3(at[0], at[1], at[2]); }

// --- Missions ---

// Returns the planet that belongs to the land of this name; null for none.
Planet* PlanetAt(const Transform& map, const std::string& name) {
    const Transform* land = name.empty() ? nullptr : map.Find(name);
    for (Planet* planet : map.GetComponentsInChildren<Planet>(true))
        if (land && Vector3::Distance(planet->transform.Position(), land->Position()) < 1) return planet;
    return nullptr;
}

// Returns the parent of the enemies. It is inactive until they are needed.
GameObject& AddEnemies(GameObject& home, const MissionData& data) {
    GameObject& part = home.AddChild("Mission", {});
    part.SetActive(false);
    for (const MissionData::Group& group : data.enemies) {
        const GameObject* original = Resources().Load<GameObject>("Network/Prefabs/" + group.kind);
        for (const auto& at : group.at) {
            const Pose place{home.GetTransform().Position() + ToVector(at), Quaternion::Euler(0, 180, 0)};
            if (!original) continue;
            GameObject& enemy = Instantiate(*original, &part.GetTransform(), &place);
            enemy.GetTransform().SetLocalScale(Vector3::One * group.scale);
            // Enemies of different kinds must not hunt each other, as they would win the mission for the players.
            if (auto* fighter = enemy.GetComponent<CombatActorBase>())
                fighter->enemyTypes = {TypeOfActor::Player, TypeOfActor::Allias};
        }
    }
    return part;
}

void AddMission(MissionsController& missions, Transform& map, const MissionData& data) {
    Planet* planet = PlanetAt(map, data.planet);
    GameObject& home = planet ? planet->gameObject : map.gameObject;
    const auto addEnemies = [to = Ref<GameObject>(home), data]() -> GameObject& { return AddEnemies(*to, data); };
    GameObject& enemies = addEnemies();
    missions._missions.push_back(
        {data.description, enemies, home.AddChild("MissionStart", ToVector(data.start)).GetTransform(), addEnemies});
}

void AddMissions(Transform& map) {
    const auto all = Resources().Load<std::vector<MissionData>>("Configs/SpaceMissions");
    if (!all) return;
    auto& missions = GameObject::Create("Missions", &map).AddComponent<MissionsController>();
    for (const MissionData& each : *all) AddMission(missions, map, each);
}

// --- The carrier ---

void AddLamps(GameObject& hangar) {
    for (const float x : {-26.0f, 0.0f, 26.0f})
        for (const float z : {-20.0f, 14.0f}) {
            GameObject& object = hangar.AddChild("Lamp", {x, 14, z});
            auto& lamp = object.AddComponent<Light>();
            lamp.color = *PaletteColor("yellow++");
            lamp.range = 34;
            lamp.intensity = 0;
            auto& fade = object.AddComponent<LightAnimator>();
            fade.m_Light = lamp;
            fade.maxIntensity = 1.5f;
            fade.animationLength = 3;
        }
}

void AddSign(Transform& map, const char* text, Vector3 place, float height) {
    GameObject& object = map.gameObject.AddChild("Sign", place);
    object.AddComponent<LookAtCamera>();
    GameObject& letters = object.AddChild("Letters", {});
    letters.GetTransform().SetLocalEulerAngles({0, 180, 0});
    letters.AddComponent<WorldText>([&](WorldText& shown) {
        shown.text = text;
        shown.lineHeight = height;
        shown.bold = true;
    });
}

void AddSigns(Transform& map) {
    AddSign(map, "CARRIER", {0, 62, 0}, 12);
    for (const char* name : {"Earth", "Rust", "Frost"})
        if (const Transform* land = map.Find(name)) {
            std::string title = name;
            std::ranges::transform(title, title.begin(), [](unsigned char letter) { return std::toupper(letter); });
            AddSign(map, title.c_str(), land->Position() + Vector3::Up * 112, 16);
        }
}

// --- On Earth ---

void AddLoot(Transform& map) {
    const Transform* earth = map.Find("Earth");
    if (!earth) return;
    GameObject& object = map.gameObject.AddChild("LootArea_Earth", earth->Position());
    object.SetLayer(Layer::IgnoreRaycast);
    auto& area = object.AddComponent<SphereCollider>();
    area.SetEnabled(false);  // the collider only marks the place
    area.SetRadius(48);
    auto& loot = object.AddComponent<LootArea>();
    loot._count = 9;
    loot._types = AllLoot();
}

void BuildGalaxy(Scene& scene) {
    for (Transform* map : scene.Roots()) {
        Transform* carrier = map->Find("Carrier");
        Transform* hangar = map->Find("Hangar");
        if (!carrier || !hangar) continue;
        carrier->gameObject.SetLayerInTree(Layer::Wall);  // no ship is placed inside things on this layer
        hangar->gameObject.SetTag("Metal");
        AddLamps(hangar->gameObject);
        AddHangarLaunch(hangar->gameObject);
        AddHangarShips(hangar->gameObject);
        AddSentries(carrier->gameObject);
        AddMissions(*map);
        AddSigns(*map);
        AddLoot(*map);
    }
}

const SceneBuilder galaxy("Galaxy_Online", 700, "Space", BuildGalaxy);

}  // namespace

}  // namespace game::TarnwickOnline
