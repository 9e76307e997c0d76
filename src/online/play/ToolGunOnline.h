#pragma once

#include <optional>

#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "online/session/bl_Gun.h"
#include "weapons/ToolGunBase.h"

namespace game {

namespace BrevaltCOnline {
class BuildingPart;
}

// The tool gun of a player in a room, with one shot in half a second. Its effects on actors and things happen on all
// devices. Ropes, rails, rockets and glue exist only on the player's own device.
class ToolGunOnline : public TarnwickOnline::bl_CustomGunBase, public ToolGunBase {
public:
    Ref<TarnwickOnline::bl_Gun> _myGun;
    bool reloading = false;  // true for half a second after a shot, when no other one is possible

    void SetSyringe(game::Syringe newSyringe, SpriteRef icon) override;
    // If the second end can't be fixed where the shot hits, the rail is removed.
    void SetRail(const RaycastHit& hit) override;
    // Finds the thing that the player looks at.
    static bool TryGetHit(RaycastHit& hit, uint32_t layers, bool ignoreTriggers);

    void Initialitate(TarnwickOnline::bl_Gun& gun) override;
    void OnFireDown() override;
    void OnFire() override;
    void OnFireUp() override {}
    void TPFire(TarnwickOnline::bl_NetworkGun&, const ValueTable&) override {}

    void Wake() override;
    void OnDisable() override;

private:
    Routine Reload();
    void Heal(const RaycastHit& hit) const;
    void TakeDown(BrevaltCOnline::BuildingPart& part, Vector3 point) const;

    struct Choice {
        game::Syringe syringe;
        SpriteRef icon;
    };
    static inline Static<std::optional<Choice>> chosen;  // the player's choice; his next body gets it again
};

}  // namespace game
