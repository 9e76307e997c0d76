#pragma once

#include "economy/skins/LoadCharacterSkin.h"

namespace game::TarnwickOnline {

// How the players of a room look, in their matches and in the lobby before.
HumanoidLooks LooksOfTeam(const char* color);
// Lets a body, or the arms that he sees himself, wear the skin that its player tells. The first one has the colour of
// his team.
SkinManagement::LoadCharacterSkin& AddCharacterSkins(GameObject& body, const char* color);
void AddArmsSkins(GameObject& arms, const char* color);
// For who has changed his team.
void WearTeamColor(GameObject& avatar, const char* color);

}  // namespace game::TarnwickOnline
