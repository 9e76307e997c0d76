#pragma once

#include "weapons/Weapon.h"
#include "world/Portal.h"

namespace game {

// Places portals on whatever surface the player looks at: an entry, then its exit, then the next pair.
class WeaponPortalGun : public Ombrevo::Kestrune::Weapon {
public:
    uint32_t layerMask = 0;
    Ref<GameObject> portalPrefab;
    Color _entryStatusColor, _exitStatusColor;
    Ref<ParticleSystem> _statusEffect;  // tells which comes next

    void Reset();        // an entry comes next
    void ResetStatus();  // and the last portal stays alone
    void RedrawStatus();

    void Wake() override;
    void Fire(float spreadMultiplier = 1) override;

private:
    Portal::PortalType _lastPortalType = Portal::PortalType::Entry;  // of the next one
    Ref<Portal> _lastPortal;
};

}  // namespace game
