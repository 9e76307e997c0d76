#include <gtest/gtest.h>

#include <map>

#include "engine/data/Resources.h"
#include "engine/render/Painter.h"
#include "game/player/PlayScreen.h"
#include "game/vehicles/TestTrack.h"
#include "player/FreeCamModeButton.h"
#include "player/PlayerMobileInput.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"
#include "weapons/Weapon.h"

using namespace engine;
using namespace game;
using Ombrevo::Kestrune::WeaponType;

TEST(LookSpeed, TheSameMotionTurnsTheViewEquallyFarInEachWindow) {
    using Begin = std::function<void(PlayScreen&)>;
    const auto board = [](GameObjectType type) -> Begin {
        return [type](PlayScreen& screen) {
            const Vector3 place = screen.player.transform.Position() + Vector3(0, 0.2f, 40);
            ViewController::Instance()->ActivateCar(*TestTrack::Spawn(type, place).GetComponent<IVehicle>());
        };
    };
    const std::pair<const char*, Begin> situations[] = {
        {"on foot", [](PlayScreen&) {}},
        {"aiming",
         [](PlayScreen& screen) {
             screen.Take(WeaponType::AssaultRifle3);
             Input().Press(Key::MouseRight);
         }},
        {"through binoculars", [](PlayScreen&) { Input().Press(Key::P); }},
        {"at the wheel", board(GameObjectType::WhiteCar)},
        {"in a craft", board(GameObjectType::VehicleHellicopter)},
        {"free camera", [](PlayScreen&) { FreeCamModeButton::Instance()->OnClick(); }}};
    std::map<std::string, float> degrees;
    for (const auto& [situation, begin] : situations) {
        PlayScreen screen;
        FindComponent<PlayerMobileInput>()->SetEnabled(true);
        Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
        const int pad = Input().PlugIn("Gamepad", "Pad");
        begin(screen);
        screen.RunRealSeconds(1.5);
        const auto ahead = [] { return ViewController::Instance()->currentCamera->transform.Forward().WithY(0); };
        for (const char* device : {"mouse", "gamepad"})
            for (const Vector2 window : {Vector2(800, 600), {1280, 720}, {1920, 1080}, {3840, 2160}}) {
                ScreenPainter().size = window;
                Input().SetScreenSize(window);
                screen.RunRealSeconds(0.3);
                const Vector3 before = ahead();
                for (int frame = 0; frame < 30; ++frame) {
                    if (device == std::string("mouse"))
                        Input().MoveMouse({10, 0});
                    else
                        Input().SetControl("<Gamepad>/rightStick/x", 1, pad);
                    screen.RunFrames(1);
                }
                Input().SetControl("<Gamepad>/rightStick/x", 0, pad);
                screen.RunRealSeconds(1);
                const float turned = Vector3::Angle(before, ahead());
                const float usual = degrees.try_emplace(std::string(situation) + ", " + device, turned).first->second;
                EXPECT_NEAR(turned, usual, 1) << situation << ", " << device << ", " << window.x;
            }
    }
    for (const auto& [situation, begin] : situations) {
        const std::string name = situation;
        EXPECT_NEAR(degrees[name + ", gamepad"] / degrees[name + ", mouse"], 1.2f, 0.1f) << name;
    }
    EXPECT_NEAR(degrees["aiming, mouse"] / degrees["on foot, mouse"], 0.35f, 0.05f) << "as much as the sights enlarge";
    EXPECT_NEAR(degrees["through binoculars, mouse"] / degrees["on foot, mouse"], 14 / 66.0f, 0.02f);
}
