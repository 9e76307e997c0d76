#include "actors/behaviour/StalkerDefaultBehaviour.h"

#include <algorithm>

#include "actors/ActorNavMeshAgent.h"
#include "actors/kinds/Stalker.h"
#include "engine/base/World.h"

namespace game {

StalkerDefaultBehaviour::StalkerDefaultBehaviour(Stalker& stalker)
    : DefaultActorBehaviour(stalker), _stalker(stalker) {}

void StalkerDefaultBehaviour::Tick() {
    if (!_stalker.IsMine()) {
        DefaultActorBehaviour::Tick();
        const Vector3 now = _stalker.beams.aimController->Position();
        _stalker.beams.Draw(Vector3::Lerp(now, _stalker.syncedTargetPosition, 50 * Time().Delta()));
        return;
    }
    if (_stalker.isActive) {
        _stalker.isFighting = !_stalker.roped && _stalker.CanReachCurrentTarget() && !_stalker.WallCheck();
        if (_stalker.isFighting) {
            _stalker.ActorNavMeshAgent->SetStopped(true);
            _stalker.ActorNavMeshAgent->ResetPath();
        }
    }
    DefaultActorBehaviour::Tick();
}

}  // namespace game
