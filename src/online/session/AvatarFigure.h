#pragma once

namespace game::TarnwickOnline {

class bl_PlayerReferences;

// What lets the body in which others see a player walk, look, aim, be heard and fall. All other parts of the avatar are
// known already.
void AddFigureParts(bl_PlayerReferences& parts);

}  // namespace game::TarnwickOnline
