#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "weapons/WeaponType.h"

namespace game {

class DeathObject;

// Brings the player back to life. Offline the plain button restarts the map, with the gravity gun in hand; the one with
// `withBazooka` leaves the map as it is and gives the player a rocket launcher at the place of death, if the mode
// allows it. In a room the player gets a new body.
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
    bool firstRespawned = false;  // the first respawn in this room was reported
};

// Lets the player go on at the place of death, with a rocket launcher. No ad is shown for this at present.
class ContinueWithBazookaButton : public Component {
public:
    Ref<DeathObject> deathObject;
    Ref<GameObject> spawnMenu;

    void Click();
    void Respawn();
};

}  // namespace game
