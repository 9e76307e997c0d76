#pragma once

#include "engine/render/Window.h"

namespace game {

// How the game fills the player's screen: full screen or window, resolution, quality, frame rate. He chooses them on a
// computer, in the window "Screen" of the settings; they are kept in bl_RuntimeSettingsProfile.
namespace ScreenSettings {

engine::Window::Options ForWindow();  // the one that the game opens
// What has been chosen since the last time holds now. A window that the player has resized stays as it is.
void Apply();
std::vector<std::string> Resolutions();  // all that can be chosen
// The window to choose in, and the button that opens it among those below the settings.
void Build(engine::GameObject& doors);

}  // namespace ScreenSettings

}  // namespace game
