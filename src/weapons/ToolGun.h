#pragma once

#include "weapons/ToolGunBase.h"
#include "weapons/Weapon.h"

namespace game {

class Lava;
class StickyRocket;

// The tool gun of the player who plays alone.
class ToolGun : public Ombrevo::Kestrune::Weapon, public ToolGunBase {
public:
    Ref<GameObject> lavaPrefab;
    Ref<Lava> lava;  // one for each gun; each shot makes it rise higher
    Ref<Body> firstRbForConnector;

    void Wake() override;
    void OnDisable() override;
    void Fire(float spreadMultiplier = 1) override;

protected:
    void Rocket(const RaycastHit& hit, const CombatActorBase* actor) const override;

private:
    void RaiseLava();
    void Connect(const RaycastHit& hit, const CombatActorBase* actor);
};

}  // namespace game
