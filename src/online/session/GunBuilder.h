#pragma once

#include "engine/base/GameObject.h"

// The guns of players in rooms look and sound like those of who plays alone.
namespace game::TarnwickOnline {

class bl_Gun;
class bl_NetworkGun;

// As the player holds it before his eyes, by its id; hidden.
bl_Gun& BuildGun(GameObject& held, int id);
// As the others see it in his hand; hidden.
bl_NetworkGun& BuildNetworkGun(GameObject& hand, bl_Gun& gun);
// As it lies on the ground.
GameObject& MakeDroppedGun(int id);

}  // namespace game::TarnwickOnline
