#pragma once

namespace game::TarnwickOnline {

class bl_PlayerReferences;

// Gives an avatar what its player builds and flies with: the gravity gun's beam, the construction kit and the jetpack.
// The avatar already has its guns.
void AddTools(bl_PlayerReferences& avatar);

}  // namespace game::TarnwickOnline
