#pragma once

#include "engine/Forward.h"
#include "engine/base/Ref.h"

namespace game::TarnwickOnline {

class bl_CustomGunBase;
struct bl_GunInfo;

// Gives a gun of a player in a room what it does in place of shooting, if it is one of the tools that he builds and
// plays tricks with; else none.
Ref<bl_CustomGunBase> AddGadget(GameObject& gun, const bl_GunInfo& info);

}  // namespace game::TarnwickOnline
