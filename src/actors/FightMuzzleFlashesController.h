#pragma once

#include <vector>

#include "core/Direction.h"
#include "engine/base/Component.h"

namespace game {

class MuzzleFlash;

// Bursts from the fists of an actor. The clips of its blows call these methods by name.
class FightMuzzleFlashesController : public Component {
public:
    struct MuzzleFlashes {
        Direction side = Direction::left;  // left or right
        Ref<MuzzleFlash> muzzleFlash;
        Ref<AudioSource> sound;  // null if there is none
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
