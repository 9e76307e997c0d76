#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"

namespace engine {

// Each of these functions makes a control of the game's screens, all in one style. `name` is the name of the object, by
// which scripts and keys find it. Place the control with its GetRect or GetComponent<CanvasRect>().
namespace Widgets {

inline constexpr Color PanelColor{0.169f, 0.176f, 0.259f, 0.85f};
inline constexpr Color ControlColor{0.263f, 0.278f, 0.392f, 1};
inline constexpr Color Accent{1, 0.788f, 0.078f};  // for what the player can do now
inline constexpr Color Danger{0.894f, 0.341f, 0.180f};
inline constexpr Color OnAccent{0.169f, 0.176f, 0.259f};  // for text on the accent
inline constexpr float Corner = 12;                       // radius of rounded corners, in canvas units
inline constexpr float Step = 8;                          // all distances are multiples of this

// White sprites: a rectangle with rounded corners that stay the same when it is stretched, and a disc.
SpriteRef RoundedSprite(float radius = Corner);
SpriteRef DiscSprite();
SpriteRef FrameSprite();  // a thick outline with round corners, for Image::Type::Sliced

CanvasRect& Place(GameObject& parent, std::string name);  // an empty rectangle
Image& Panel(GameObject& parent, std::string name, Color color = PanelColor, float radius = Corner);
Image& Picture(GameObject& parent, std::string name, SpriteRef sprite);
Text& Label(GameObject& parent, std::string name, std::string_view text, float size = 24,
            Vector2 alignment = {0.5f, 0.5f});
// The text is on the child "Label".
Button& MakeButton(GameObject& parent, std::string name, std::string_view text, Color color = ControlColor);
Button& MakeIconButton(GameObject& parent, std::string name, SpriteRef icon, Color color = ControlColor);
Toggle& MakeToggle(GameObject& parent, std::string name, std::string_view text);
Slider& MakeSlider(GameObject& parent, std::string name, float min, float max);
Slider& MakeBar(GameObject& parent, std::string name, Color color);  // only shows a value
InputField& MakeInputField(GameObject& parent, std::string name, std::string_view placeholder);
DropDown& MakeDropDown(GameObject& parent, std::string name);
// A scrolling list. Its rows belong below `content`, which arranges them in a column.
ScrollView& MakeScrollView(GameObject& parent, std::string name);

}  // namespace Widgets

class TweenSetup;

namespace Tweens {

// These tweens run in real time, so that slow motion doesn't slow windows and buttons.
TweenSetup Fade(CanvasGroup& group, float to, float seconds);
TweenSetup Fade(Graphic& graphic, float to, float seconds);
TweenSetup Tint(Graphic& graphic, Color to, float seconds);
TweenSetup Fill(Image& image, float to, float seconds);
TweenSetup Slide(CanvasRect& rect, Vector2 toAnchoredPosition, float seconds);
TweenSetup Resize(CanvasRect& rect, Vector2 toSizeDelta, float seconds);

}  // namespace Tweens

}  // namespace engine
