#include "engine/base/GameObject.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"

namespace game {

// Whoever comes back with a bazooka does so inside the gate, wherever he fell.
static const SceneBuilder dovurEdad("DovurEdad", 610, "Return points", [](Scene&) {
    auto& points = GameObject::Create("spawnPoints");
    for (const Vector3 place : {Vector3(0, 0.1f, -52), {-22, 0.1f, -20}, {22, 0.1f, -20}})
        points.AddChild("Point").GetTransform().SetPosition(place);
});

}  // namespace game
