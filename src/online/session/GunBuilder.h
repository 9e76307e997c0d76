#pragma once

#include <optional>

#include "engine/base/GameObject.h"
#include "weapons/LootType.h"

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
void BuildGunLooks(GameObject& object, int id, float scale = 1);
// The id of the gun that whoever finds this gets; none for what is no gun.
std::optional<int> GunOf(LootType loot);

}  // namespace game::TarnwickOnline
