#pragma once

#include "online/session/bl_NetworkItem.h"

namespace game::TarnwickOnline {

// What lies on a map for whoever touches it and has a use for it. It is gone for all then, and comes back after a
// while.
class Supply : public bl_NetworkItem {
public:
    bool autoRespawn = true;  // false: it does not come back after it was taken

    void OnTriggerEnter(Collider& other) override;

protected:
    virtual bool Take() = 0;  // answers whether the own player has a use for it
};

// Rounds for his guns.
class bl_Ammo : public Supply {
public:
    bool isGlobal = true;  // for all of them
    int ForGun = 0;        // or only for this one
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
