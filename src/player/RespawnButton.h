#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "weapons/WeaponType.h"

namespace game {

class DeathObject;

// Brings the player back to life. Offline the plain one starts the map anew, with the gravity gun; the other one leaves
// it as it is and gives him a rocket launcher where he fell, if what is played allows it. In a room he gets a new body.
class RespawnButton : public Component {
public:
    static inline Static<Event<>> OnRespawned, OnRespawnedWithBazooka;

    Ref<DeathObject> deathObject;
    bool withBazooka = false;

    void Click();
    void Respawn();

    void OnEnable() override;

private:
    void RespawnInRoom();
    void GoOnHere();
    void StartAnew();
    void Arm(Ombrevo::Kestrune::WeaponType weapon);

    bool _deadInStationaryWeapon = false;
    bool firstRespawned = false;  // in this room
};

// For an ad: the player goes on where he fell, with a rocket launcher.
class ContinueWithBazookaButton : public Component {
public:
    Ref<DeathObject> deathObject;
    Ref<GameObject> spawnMenu;

    void Click();
    void Respawn();
};

}  // namespace game
