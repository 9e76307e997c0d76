#pragma once

#include "online/session/bl_NetworkItem.h"

namespace game::TarnwickOnline {

// A thing that lies on a map for players who touch it and have a use for it. Then it is gone for all, and comes back
// after a while.
class Supply : public bl_NetworkItem {
public:
    bool autoRespawn = true;  // false: the thing does not come back after it was taken

    void OnTriggerEnter(Collider& other) override;

protected:
    virtual bool Take() = 0;  // returns whether this device's player has a use for it
};

// Ammunition for the player's guns.
class bl_Ammo : public Supply {
public:
    bool isGlobal = true;  // for all guns
    int ForGun = 0;        // otherwise only for the gun with this id
    int Bullets = 30, Projectiles = 2;

protected:
    bool Take() override;
};

class bl_MedicalKit : public Supply {
public:
    int health = 25;

protected:
    bool Take() override;
};

}  // namespace game::TarnwickOnline
