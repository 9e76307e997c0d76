#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Widgets.h"
#include "menu/MarkNew.h"

namespace game {

class MainPanelManager;

// The looks that all menus share: thick toy plates in strong colours, built with the parts of Widgets. `name` is always
// the name of the new object, by which input scripts find it. Place the results with their GetRect or
// GetComponent<CanvasRect>().
namespace MenuKit {

inline constexpr float Gap = 24;                       // canvas units from the edge of the screen, and between plates
inline constexpr float Corner = 20;                    // radius, canvas units
inline constexpr float Lip = 0.3f * Corner;            // the darker lower edge that gives a plate its thickness
inline constexpr Color Board{0.204f, 0.216f, 0.341f};  // colour of plates that hold other things
inline constexpr Color Key{0.298f, 0.322f, 0.486f};    // colour of ordinary buttons; the most important one has Accent
inline constexpr Color Shade{0.086f, 0.094f, 0.180f, 0.6f};  // covers the world behind a window

// Points of a rectangle, at which its contents can be pinned.
inline constexpr Vector2 Top{0.5f, 1}, Bottom{0.5f, 0}, UpperLeft{0, 1}, UpperRight{1, 1}, Middle{0.5f, 0.5f};
inline CanvasRect& RectOf(const Component& control) { return *control.GetComponent<CanvasRect>(); }

// Returns the picture of a white plate with its lip. Images can stretch and colour it.
SpriteRef PlateSprite(float radius = Corner);
// Returns the picture with round corners. `radius` is in pixels.
SpriteRef RoundedPicture(const Texture& picture, float radius);

// Adds an image that covers all of the parent.
Image& Cover(GameObject& parent, std::string name, Color color = Shade);
Image& Plate(GameObject& parent, std::string name, Color color = Board, float radius = Corner);
// Makes the object itself look like a plate.
Image& GivePlate(GameObject& object, Color color = Key, float radius = Corner);
// Large letters with a dark rim.
Text& Title(GameObject& parent, std::string name, std::string_view text, float size = 44);
// Adds a plate that can be pressed, with an icon at the left unless `icon` is null. Use the colour Accent only for the
// button that the player most likely needs.
Button& BigButton(GameObject& parent, std::string name, std::string_view text, SpriteRef icon = nullptr,
                  Color color = Key);
Button& IconButton(GameObject& parent, std::string name, SpriteRef icon, Color color = Key);

// Rows of a window, to be placed one below the other. A row has an icon on a coloured plate, a title, and a control,
// which gets the name. `Row` leaves the right half empty for a control.
inline constexpr float RowHeight = 72;
GameObject& Row(GameObject& parent, std::string name, std::string_view title, SpriteRef icon, Color color);
Slider& SliderRow(GameObject& parent, std::string name, std::string_view title, SpriteRef icon, Color color);
Toggle& SwitchRow(GameObject& parent, std::string name, std::string_view title, SpriteRef icon, Color color);

// Adds a switch whose knob slides.
Toggle& MakeSwitch(GameObject& parent, std::string name);

// Adds a window in the middle of the screen, above a shade that catches all touches. Returns the plate for the
// contents. The shade is the plate's parent and has the given name.
Image& Window(GameObject& parent, std::string name, std::string_view title, Vector2 size);

// Adds a panel of the main menu with its title and a button that leads back. It covers the island. MainPanelManager
// opens it by its name.
GameObject& MenuPanel(MainPanelManager& panels, const char* name, const char* title);

// Adds the game's name in toy letters, `height` canvas units high. Its pivot is in its middle.
CanvasRect& Logo(GameObject& parent, float height);
// Adds the background of screens that make the player wait. It covers everything.
GameObject& Ground(GameObject& parent);
// Adds a ring that turns while the player waits.
CanvasRect& Spinner(GameObject& parent, std::string name, float size);
// Lets an object fade in whenever it appears. Because of the delay, in seconds, an object that disappears at once is
// never seen.
void AppearSoftly(GameObject& object, float delay = 0.1f);

// Adds the badge "NEW" to the upper right corner of a button. It is stored under the name of the INewMarkListener above
// it.
MarkNew& Badge(GameObject& button);

}  // namespace MenuKit

}  // namespace game
