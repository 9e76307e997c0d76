#include "weapons/legacy/ExplosiveBarrelScript.h"

#include "engine/base/RandomSource.h"

namespace game::Ombrevo::Kestrune::Legacy {

void ExplosiveBarrelScript::Update() {
    if (isHit && !fuse.IsRunning()) fuse = StartRoutine(Fuse());
}

Routine ExplosiveBarrelScript::Fuse() {
    co_await Seconds(Random().Range(minTime, maxTime));
    GoOff();
}

}  // namespace game::Ombrevo::Kestrune::Legacy
