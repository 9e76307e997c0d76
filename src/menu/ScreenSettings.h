#pragma once

#include "engine/render/Window.h"

namespace game {

// How the game fills the screen: full screen or window, resolution, quality, frame rate. On a computer the player
// chooses them in the window "Screen" of the settings. They are stored in bl_RuntimeSettingsProfile.
namespace ScreenSettings {

engine::Window::Options ForWindow();  // The options for the window that the game opens at its start.
// Applies what was chosen since the last call. A window that the player has resized stays as it is.
void Apply();
std::vector<std::string> Resolutions();  // all resolutions that can be chosen
// Builds the window with these settings. `buttons` is the row below the settings, which gets the button that opens it.
void Build(engine::GameObject& buttons);

}  // namespace ScreenSettings

}  // namespace game
