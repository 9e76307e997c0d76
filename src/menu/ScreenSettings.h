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
// Builds the window with these settings, and adds the button that opens it to `doors`, the buttons below the settings.
void Build(engine::GameObject& doors);

}  // namespace ScreenSettings

}  // namespace game
