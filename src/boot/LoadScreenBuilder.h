#pragma once

namespace game {

class LoadScreen;

// Builds the screen that covers the way into a map. It is hidden at first.
LoadScreen& BuildLoadScreen();

}  // namespace game
