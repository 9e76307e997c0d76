#pragma once

namespace game {

class LoadScreen;

// Puts the screen together that covers the way into a map. It is hidden at first.
LoadScreen& BuildLoadScreen();

}  // namespace game
