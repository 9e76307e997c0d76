#pragma once

#include <optional>

#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "online/session/bl_Gun.h"
#include "weapons/ToolGunBase.h"

namespace game {

// The tool gun of a player in a room, one shot each half second. What it does to actors and things happens for all;
// ropes, rails, rockets and what was glued are on his own device.
class ToolGunOnline : public TarnwickOnline::bl_CustomGunBase, public ToolGunBase {
public:
    Ref<TarnwickOnline::bl_Gun> _myGun;
    bool reloading = false;  // blocks further shots

    void SetSyringe(game::Syringe newSyringe, SpriteRef icon) override;
    // A second end that cannot be there takes the rail away.
    void SetRail(const RaycastHit& hit) override;
    // What the player looks at.
    static bool TryGetHit(RaycastHit& hit, uint32_t layers, bool ignoreTriggers);

    void Initialitate(TarnwickOnline::bl_Gun& gun) override;
    void OnFireDown() override;
    void OnFire() override;
    void OnFireUp() override {}
    void TPFire(TarnwickOnline::bl_NetworkGun&, const ValueTable&) override {}

    void Wake() override;
    void OnDisable() override;
    void OnDestroy() override { DropFirstEnd(); }  // with the player's body

private:
    Routine Reload();
    void Heal(const RaycastHit& hit) const;

    struct Choice {
        game::Syringe syringe;
        SpriteRef icon;
    };
    static inline Static<std::optional<Choice>> chosen;  // by the player, also for his next body
};

}  // namespace game
