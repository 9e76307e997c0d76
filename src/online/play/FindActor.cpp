#include "online/session/bl_GameManager.h"

namespace game::TarnwickOnline {

// Weak until the rest of the match manager stands beside it.
__attribute__((weak)) const ZarvekPlayer* bl_GameManager::GetZarvekActor(int viewId) const {
    if (LocalActor.ActorViewID() == viewId) return &LocalActor;
    for (const ZarvekPlayer& other : OthersActorsInScene)
        if (other.ActorViewID() == viewId) return &other;
    return nullptr;
}

}  // namespace game::TarnwickOnline
