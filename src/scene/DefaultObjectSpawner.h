#pragma once

#include <string>

#include "core/GameObjectType.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

// Places an object of the catalogue at a fixed spot of a map when the map starts, and again when the player respawns.
class DefaultObjectSpawner : public Component {
public:
    game::GameObjectType gameObjectType = game::GameObjectType::None;
    bool _spawnByName = false;  // takes the type from `_objectName`
    std::string _objectName;
    bool _autoSpawnOnStart = true;
    bool _isRespawnable = true;
    bool _disableInMissions = false;
    bool isAds = false;                     // the vehicle costs an ad; Wake resets this, as no vehicle does any more
    bool dontDestroyCarController = false;  // the player can ride the actor
    bool manikin = false;                   // a lifeless dummy

    Ref<GameObject> spawnedObject;  // the object that was placed last; this component doesn't remove the earlier ones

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
