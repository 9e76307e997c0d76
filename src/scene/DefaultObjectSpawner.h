#pragma once

#include <string>

#include "core/GameObjectType.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

// Puts an object of the catalogue at a fixed spot of a map: when the map starts, and anew when the player does.
class DefaultObjectSpawner : public Component {
public:
    game::GameObjectType gameObjectType = game::GameObjectType::None;
    bool _spawnByName = false;  // the type is the one that `_objectName` names
    std::string _objectName;
    bool _autoSpawnOnStart = true;
    bool _isRespawnable = true;
    bool _disableInMissions = false;
    bool isAds = false;                     // getting into the vehicle costs an ad
    bool dontDestroyCarController = false;  // the player can ride the actor
    bool manikin = false;                   // a lifeless dummy

    Ref<GameObject> spawnedObject;  // the last one; those before it stay

    void Respawn();
    void Spawn(game::GameObjectType type, Vector3 position, bool savable);

    void Wake() override;
    void Start() override;

private:
    Routine SpawnAt(Vector3 position, bool savable);
    void Equip(GameObject& object);
    Routine StopAnimator(Ref<GameObject> dummy);
};

}  // namespace game
