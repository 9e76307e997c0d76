#pragma once

#include "economy/skins/LoadCharacterSkin.h"

namespace game::TarnwickOnline {

// How the players of a room look, in their matches and in the lobby before.
HumanoidLooks LooksOfTeam(const char* color);
// What a body can wear: the skins that players choose from, the first of which is his team's.
SkinManagement::LoadCharacterSkin& AddCharacterSkins(GameObject& body, const char* color);

}  // namespace game::TarnwickOnline
