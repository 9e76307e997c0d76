// Adds to the arena's map, besides the ground: the spots where both sides stand, the tower of arcs, and the player's
// point of view.

#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "modes/arena/pvp/PvpArenaArcsMap.h"
#include "modes/arena/pvp/PvpArenaUnitsHandler.h"

namespace game {

namespace {

constexpr float firstRow = 6, rowDepth = 4, floorHeight = 0.12f;  // metres

GameObject& AddModel(const char* model, Transform& parent, ModelOptions options = {}) {
    GameObject& object = GameObject::Create(model, &parent);
    BuildModel(model, object, options);
    return object;
}

// Creates three rows of spots, one behind the other, that face the other side.
SpawnSpotsHandler::Spots AddSpots(const SpawnSpotsHandler& handler, Transform& holder, float side, const char* color) {
    constexpr int rows = 3;
    SpawnSpotsHandler::Spots spots;
    for (int i = 0; i < rows * handler._defaultSpots; ++i) {
        const int row = i / handler._defaultSpots, column = i % handler._defaultSpots;
        const float x = (float(column) - float(handler._defaultSpots - 1) / 2) * handler._distanceBetweenSpots;
        const float z = side * (firstRow + float(row) * rowDepth);
        GameObject& spot = GameObject::Create("Spot", &holder);
        spot.GetTransform().SetLocalPose({x, 0, z}, Quaternion::Euler(0, side < 0 ? 0 : 180, 0));
        spots.emplace_back(spot.AddComponent<PvpArenaSpawnSpot>([&](PvpArenaSpawnSpot& made) {
            made._defaultView =
                AddModel("arena/spot", spot.GetTransform(), {.colors = {{"main", *PaletteColor(color)}}});
            made._selectedView = AddModel("arena/spot-chosen", spot.GetTransform());
            for (auto* part : made._selectedView->GetComponentsInChildren<MeshRenderer>(true))
                part->castsShadows = false;  // a mark on the ground casts no shadow
            made._selectedView->SetActive(false);
        }));
    }
    return spots;
}

SpawnSpotsHandler& AddSpots() {
    GameObject& object = GameObject::Create("SpawnSpots");
    object.GetTransform().SetPosition({0, floorHeight, 0});
    GameObject& holder = object.AddChild("Spots");
    return object.AddComponent<SpawnSpotsHandler>([&](SpawnSpotsHandler& spots) {
        spots._spotsHolder = holder;
        spots._distanceBetweenSpots = 4;
        spots.PlayerSpots = AddSpots(spots, holder.GetTransform(), -1, "blue");
        spots.EnemySpots = AddSpots(spots, holder.GetTransform(), 1, "red");
    });
}

void AddTower() {
    constexpr float scale = 0.35f, arcHeight = 12;  // the models are made for a full-size gate
    GameObject& tower = GameObject::Create("Arcs");
    tower.GetTransform().SetPose({-15, 0, 36}, Quaternion::Euler(0, 190, 0));
    tower.GetTransform().SetLocalScale(Vector3::One * scale);
    GameObject& mainArc = AddModel("arena/main-arc", tower.GetTransform());
    GameObject& top = mainArc.AddChild("Top", {0, arcHeight, 0});
    GameObject& view = tower.AddChild("CameraPoint");
    view.GetTransform().SetPose({0, 9.5f, -19.5f}, Quaternion::Euler(32, 0, 0));
    tower.AddComponent<PvpArenaArcsMap>([&](PvpArenaArcsMap& map) {
        map.CameraPoint = view.GetTransform();
        map._mainArc = mainArc.GetTransform();
        map._mainArcTopPoint = top.GetTransform();
        map._arcsParent = tower.GetTransform();
        map._arcPrefab = Resources().Load<GameObject>("Prefabs/Arena/Arc");
    });
}

const ResourceMaker<GameObject> arc("Prefabs/Arena/Arc", [] {
    GameObject& object = GameObject::CreateTemplate("Arc");
    BuildModel("arena/arc", object);
    return &object;
});

const SceneBuilder arena("FlatgrassArena", 900, "Arena", [](Scene&) {
    AddTower();
    SpawnSpotsHandler& spots = AddSpots();
    GameObject::Create("Units").AddComponent<PvpArenaUnitsHandler>()._spawnSpotsHandler = spots;
});

}  // namespace

}  // namespace game
