#pragma once

#include <string>

#include "core/GameObjectType.h"
#include "engine/render/Camera.h"
#include "menu/MenuKit.h"

namespace game {

// What the editors for the player's own characters have in common: their controls, and the models that they show.
namespace EditorKit {

inline constexpr Color Chosen{0.05f, 0.56f, 0.55f};  // the one of several that is open

// --- Controls ---

Button& MakeKey(GameObject& parent, const char* name, const char* text, const char* icon, Vector2 corner, Vector2 place,
                float width = 224, Color color = MenuKit::Key);
// A row along the lower edge of the screen that scrolls sideways.
ScrollView& MakeRow(GameObject& parent, const char* name, float y, float height);

// --- Models ---

// A catalogue object below `place` of which only the looks are left; null when there is none of this type. Nothing in
// `place` may ever have woken.
GameObject* CopyLooks(GameObjectType type, GameObject& place);
void KeepLooks(GameObject& root);
// Draws what lies below `world` into a picture of its own.
Camera& AddCamera(GameObject& world);
// Puts the middle of what shows now on the axis that it turns about, and the camera before it, as near as all of it
// fits in.
void Frame(GameObject& pivot, Camera& camera);

// For the button of a part, and of the choice to do without one.
SpriteRef PictureOfPart(GameObject& variant);
SpriteRef PictureOfNothing();

// A picture of the player's, at most this many pixels a side. Null, with a line in the log, for any other file.
TextureRef LoadPicture(const std::string& path, int largest);
// One that he has just chosen: he is told, too.
TextureRef LoadChosenPicture(const std::string& path, int largest);

}  // namespace EditorKit

}  // namespace game
