// A player who stands in a small room sets down each piece of furniture with the gravity gun. Counts what ends
// elsewhere:
//     measure_furniture [TYPE...]
// Furniture for which there is no space is refused. Nothing may end outside or in a wall, and the player stays in the
// room.
#include "Measure.h"
#include "engine/base/Log.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/catalogue/BuilderScene.h"
#include "player/LocalPlayer.h"

using namespace game;

namespace {

// The farthest that a thing reaches into a wall, in metres.
float DepthInWalls(const GameObject& thing, const std::vector<const Collider*>& walls) {
    float deepest = 0;
    for (const Collider* part : thing.GetComponentsInChildren<Collider>())
        for (const Collider* wall : walls) {
            Vector3 way;
            float depth = 0;
            if (!part->IsTrigger() &&
                Physics().Overlap(*part, part->transform.GetPose(), *wall, wall->transform.GetPose(), way, depth))
                deepest = std::max(deepest, depth);
        }
    return deepest;
}

void Furnish(const std::vector<GameObjectType>& types, float width, FaultTable& table) {
    BuilderScene scene;
    scene.SetRepeatable(true);
    std::vector<const Collider*> walls;
    for (const float side : {-width / 2, width / 2}) {
        walls.push_back(scene.AddWall({side, 1.5f, 0}, {0.2f, 3, width}).GetComponent<Collider>());
        walls.push_back(scene.AddWall({0, 1.5f, side}, {width, 3, 0.2f}).GetComponent<Collider>());
    }
    for (const GameObjectType type : types) {
        scene.Select(type);
        for (const Vector3 aim : {Vector3(0, 0, 0.3f), Vector3(0.4f, 0, 0.2f), Vector3(-0.4f, 0, -0.4f)}) {
            LocalPlayer::Instance()->MoveTo({0, 0.05f, 0});
            scene.RunSeconds(0.2);
            scene.LookAt(aim * width);
            scene.Fire();
            scene.RunSeconds(1.5);
            const auto isOutside = [&](Vector3 place) {
                return std::max(std::abs(place.x), std::abs(place.z)) > width / 2 || std::abs(place.y) > 1;
            };
            const Ref<GameObject> thing = GameObjectManager::Instance()->LastSpawnedGameObject;
            const bool leftRoom = thing && isOutside(thing->GetTransform().Position());
            const bool isInWall = thing && DepthInWalls(*thing, walls) > 0.05f;
            table.Count(type, {!thing, leftRoom, isInWall, isOutside(scene.player.transform.Position())});
            if (thing) DestroyNow(*thing);
        }
    }
}

}  // namespace

int main(int count, char** arguments) {
    Log::PrintFrom(LogKind::Exception);
    const auto types = FindTypes({arguments + 1, arguments + count}, [](const CatalogueRow& row, const GameObject&) {
        return row.archetype == "furniture";
    });
    FaultTable table({"refused", "outside", "in a wall", "player outside"});
    for (const int width : {6, 5, 4, 3, 2}) {
        Furnish(types, float(width), table);
        table.EndLine("room of " + std::to_string(width) + " m");
    }
    table.PrintSum();
}
