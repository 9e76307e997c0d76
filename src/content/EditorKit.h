#pragma once

#include <string>

#include "core/GameObjectType.h"
#include "engine/render/Camera.h"
#include "menu/MenuKit.h"

namespace game {

// Parts that the editors for the player's own characters share: their controls, and the models that they show.
namespace EditorKit {

inline constexpr Color Chosen{0.05f, 0.56f, 0.55f};  // colour of the tab or button that is chosen

// --- Controls ---

Button& MakeKey(GameObject& parent, const char* name, const char* text, const char* icon, Vector2 corner, Vector2 place,
                float width = 224, Color color = MenuKit::Key);
// Makes a row along the lower edge of the screen that scrolls sideways.
ScrollView& MakeRow(GameObject& parent, const char* name, float y, float height);

// --- Models ---

// Returns a copy of a catalogue object below `place` of which only the looks are left; null if there is none of this
// type. `place` must never have been active, as the object must not wake.
GameObject* CopyLooks(GameObjectType type, GameObject& place);
void KeepLooks(GameObject& root);
// Adds a camera that draws everything below `world` into a picture of its own.
Camera& AddCamera(GameObject& world);
// Centres the visible part of the model on the axis that it turns about, and puts the camera in front, as near as all
// of it fits in.
void Frame(GameObject& pivot, Camera& camera);

// Pictures for the button of a part, and for the button that chooses no part.
SpriteRef PictureOfPart(GameObject& variant);
SpriteRef PictureOfNothing();

// Loads a picture file of the player, at most `largest` pixels a side. Returns null if it is no picture; the log says
// so.
TextureRef LoadPicture(const std::string& path, int largest);
// Loads a file that the player has just chosen. If it is no picture, he is told, too.
TextureRef LoadChosenPicture(const std::string& path, int largest);

}  // namespace EditorKit

}  // namespace game
