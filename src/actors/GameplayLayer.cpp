// What the play scene needs so that actors can fight in it.

#include "actors/ActorsController.h"
#include "engine/base/World.h"

namespace game {

static const SceneBuilder actors("MainGameplay", 400, "Actors", [](Scene&) {
    GameObject::Create("ActorsController").AddComponent<ActorsController>([](ActorsController& list) {
        list.enemiesTypes = EnemiesTypes::Standard();
    });
});

}  // namespace game
