#include "engine/base/GameObject.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"

namespace game {

// Adds the places inside the gate where a player appears who comes back to life with a bazooka.
static const SceneBuilder dovurEdad("DovurEdad", 610, "Return points", [](Scene&) {
    auto& points = GameObject::Create("spawnPoints");
    for (const Vector3 place : {Vector3(0, 0.1f, -52), {-22, 0.1f, -20}, {22, 0.1f, -20}})
        points.AddChild("Point").GetTransform().SetPosition(place);
});

}  // namespace game
