#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Widgets.h"
#include "menu/MarkNew.h"

namespace game {

class MainPanelManager;

// The looks that all menus share: thick toy plates in strong colours, over what Widgets makes. Names are those of the
// objects, by which scripts find them. What is returned can be placed with its GetRect or GetComponent<CanvasRect>().
namespace MenuKit {

inline constexpr float Gap = 24;                             // from the edge of the screen, and between plates
inline constexpr float Corner = 20;                          // radius, canvas units
inline constexpr float Lip = 0.3f * Corner;                  // the darker lower edge that gives a plate its thickness
inline constexpr Color Board{0.204f, 0.216f, 0.341f};        // plates that hold other things
inline constexpr Color Key{0.298f, 0.322f, 0.486f};          // buttons beside the main one
inline constexpr Color Shade{0.086f, 0.094f, 0.180f, 0.6f};  // over the world behind a window

// Points of a rectangle, to pin its contents to.
inline constexpr Vector2 Top{0.5f, 1}, Bottom{0.5f, 0}, UpperLeft{0, 1}, UpperRight{1, 1}, Middle{0.5f, 0.5f};
inline CanvasRect& RectOf(const Component& control) { return *control.GetComponent<CanvasRect>(); }

// A white plate with its lip, to be stretched and coloured.
SpriteRef PlateSprite(float radius = Corner);
// The picture with round corners, `radius` pixels.
SpriteRef RoundedPicture(const Texture& picture, float radius);

// Covers all of the parent.
Image& Cover(GameObject& parent, std::string name, Color color = Shade);
Image& Plate(GameObject& parent, std::string name, Color color = Board, float radius = Corner);
// Gives the object itself the looks of a plate.
Image& GivePlate(GameObject& object, Color color = Key, float radius = Corner);
// Large letters with a dark rim.
Text& Title(GameObject& parent, std::string name, std::string_view text, float size = 44);
// A plate to press, with an icon at the left if there is one. The accent is for the one thing to do now.
Button& BigButton(GameObject& parent, std::string name, std::string_view text, SpriteRef icon = nullptr,
                  Color color = Key);
Button& IconButton(GameObject& parent, std::string name, SpriteRef icon, Color color = Key);

// Rows of a window, to be placed one below the other: an icon on its colour, a title, and the control, which carries
// the name. `Row` leaves the place of the control, the right half, empty.
inline constexpr float RowHeight = 72;
GameObject& Row(GameObject& parent, std::string name, std::string_view title, SpriteRef icon, Color color);
Slider& SliderRow(GameObject& parent, std::string name, std::string_view title, SpriteRef icon, Color color);
Toggle& SwitchRow(GameObject& parent, std::string name, std::string_view title, SpriteRef icon, Color color);

// A switch that slides.
Toggle& MakeSwitch(GameObject& parent, std::string name);

// A window in the middle of the screen over a shade that catches all touches. Answers the plate for its contents; the
// shade is its parent and carries the name.
Image& Window(GameObject& parent, std::string name, std::string_view title, Vector2 size);

// A panel of the main menu with its title and the way back, which lies over the island. Its name opens it.
GameObject& MenuPanel(MainPanelManager& panels, const char* name, const char* title);

// The game's name in toy letters, `height` canvas units high. Its pivot is its middle.
CanvasRect& Logo(GameObject& parent, float height);
// Covers everything behind the screens on which one waits.
GameObject& Ground(GameObject& parent);
// A ring that turns while one waits.
CanvasRect& Spinner(GameObject& parent, std::string name, float size);
// Lets an object fade in whenever it appears, after a moment: what goes at once is never seen.
void AppearSoftly(GameObject& object, float delay = 0.1f);

// "NEW" at the upper right corner. Without a name it is that of the button above it.
MarkNew& Badge(GameObject& button);

}  // namespace MenuKit

}  // namespace game
