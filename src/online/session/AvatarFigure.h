#pragma once

namespace game::TarnwickOnline {

class bl_PlayerReferences;

// Adds to an avatar what lets the body that others see walk, look, aim, make sounds and fall. `parts` must name all
// other parts of the avatar already.
void AddFigureParts(bl_PlayerReferences& parts);

}  // namespace game::TarnwickOnline
