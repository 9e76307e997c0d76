#pragma once

#include "engine/ui/Widgets.h"
#include "player/MainUIManager.h"
#include "player/ViewController.h"

namespace game {

class DeathObject;
class GamePlayStatsTracker;
class GravyButton;

// Builds the play screen, for playing alone and for rooms. Its parts are built in the files named below; a part that is
// added later lies on top.
namespace HudBuilder {

struct Hud {
    MainUIManager& main;
    GameObject& screen;  // everything except the death screen
    ViewController& view;
};

inline constexpr Vector2 lowerLeft{0, 0}, lowerRight{1, 0}, upperLeft{0, 1}, upperRight{1, 1}, top{0.5f, 1},
    middle{0.5f, 0.5f};
// Puts the middle of a square control at this distance from a corner of its parent.
void At(Component& control, Vector2 corner, Vector2 center, float size);
Button& AddCorner(GameObject& parent, const char* name, const char* glyph, const char* key, Vector2 corner,
                  Vector2 place, Color color = Widgets::PanelColor);

// HudBuilder.Weapons.cpp
Ref<CanvasRect> AddCrosshair(Hud& hud);
void AddWeapons(Hud& hud, GravyButton& gravity);
// HudBuilder.Controls.cpp
GravyButton& AddTouchControls(Hud& hud, const Ref<CanvasRect>& crosshair);
void AddQuickShot(Hud& hud);    // only in rooms
void AddRareActions(Hud& hud);  // buttons for actions that otherwise only have keys
// HudBuilder.Readouts.cpp
void AddHealth(Hud& hud);
void AddFuel(Hud& hud);
void AddDamage(Hud& hud);
void AddMessage(Hud& hud);
void AddTimer(Hud& hud);
void AddPointers(Hud& hud);
// HudBuilder.Buttons.cpp
void AddButtons(Hud& hud, bool inRoom);
void AddMenuButton(GameObject& screen, bool inRoom);  // leads back to the menu
// HudBuilder.Rockets.cpp
void AddRockets(Hud& hud);
// HudBuilder.SprayPaint.cpp
void AddSprayColors(Hud& hud);
// HudBuilder.Forms.cpp
void AddForms(Hud& hud);
// HudBuilder.Vehicles.cpp
void AddVehicleButtons(Hud& hud);
void AddMissileView(Hud& hud);
// HudBuilder.FreeCamera.cpp
void AddFreeCamera(Hud& hud);
void AddSlowMotionInRoom(Hud& hud);
// HudBuilder.Binoculars.cpp
void AddBinoculars(Hud& hud);
// HudBuilder.Death.cpp
void AddDeathScreen(Hud& hud, GamePlayStatsTracker& stats, DeathObject* body, bool inRoom);

}  // namespace HudBuilder

}  // namespace game
