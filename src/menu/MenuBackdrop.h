#pragma once

namespace game {

// The little island with some of the catalogue's people that turns behind the main menu, and the camera that sees it.
void BuildMenuBackdrop();

}  // namespace game
