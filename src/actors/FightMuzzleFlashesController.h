#pragma once

#include <vector>

#include "core/Direction.h"
#include "engine/base/Component.h"

namespace game {

class MuzzleFlash;

// Bursts from the fists of a fighter. The clips of his blows call for them by name.
class FightMuzzleFlashesController : public Component {
public:
    struct MuzzleFlashes {
        Direction side = Direction::left;  // or right
        Ref<MuzzleFlash> muzzleFlash;
        Ref<AudioSource> sound;  // or none
    };
    std::vector<MuzzleFlashes> muzzleFlashes;

    void EmitLeft();
    void EmitRight();
    void EmitBoth();

    static MethodTable Methods();

private:
    void EmitFirst(Direction side);
};

}  // namespace game
