#pragma once

#include "economy/skins/LoadCharacterSkin.h"

namespace game::TarnwickOnline {

// Looks of the players of a team, in matches and in the lobby before them. `color` is the team's colour.
HumanoidLooks LooksOfTeam(const char* color);
// Lets a body, or the arms that a player sees of himself, wear the skin that the player has chosen. The first skin has
// the colour of his team.
SkinManagement::LoadCharacterSkin& AddCharacterSkins(GameObject& body, const char* color);
void AddArmsSkins(GameObject& arms, const char* color);
// Recolours the avatar of a player who has changed his team.
void WearTeamColor(GameObject& avatar, const char* color);

}  // namespace game::TarnwickOnline
