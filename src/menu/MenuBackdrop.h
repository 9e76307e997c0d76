#pragma once

namespace game {

// Builds the world behind the main menu: a little island with characters of the catalogue, and the camera.
void BuildMenuBackdrop();

}  // namespace game
