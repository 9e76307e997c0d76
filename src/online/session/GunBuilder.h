#pragma once

#include <optional>

#include "core/LootType.h"
#include "engine/base/GameObject.h"

// Builds the guns of players in rooms. They look and sound like the weapons of the offline game.
namespace game::TarnwickOnline {

class bl_Gun;
class bl_NetworkGun;

// The gun with this id as its player sees it in his hands; hidden at first.
bl_Gun& BuildGun(GameObject& held, int id);
// The same gun as other players see it in his hand; hidden at first.
bl_NetworkGun& BuildNetworkGun(GameObject& hand, bl_Gun& gun);
// The gun as it lies on the ground.
GameObject& MakeDroppedGun(int id);
void BuildGunLooks(GameObject& object, int id, float scale = 1);
// Id of the gun that this loot gives; none if the loot is no gun.
std::optional<int> GunOf(LootType loot);

}  // namespace game::TarnwickOnline
