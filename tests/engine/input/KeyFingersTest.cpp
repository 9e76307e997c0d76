#include "engine/input/KeyFingers.h"

#include <gtest/gtest.h>

#include <map>

#include "engine/input/Input.h"
#include "engine/input/OwnKeys.h"
#include "engine/input/Presses.h"
#include "support/TestWorld.h"

using namespace engine;

namespace {

// A play screen with a look area, a fire button and a stick, and what the fingers do on it.
struct PlayScreen {
    TestWorld world;
    std::map<std::string, Vector2> controls = {{"Look", {900, 400}}, {"Fire", {1100, 200}}, {"Stick", {200, 200}}};

    PlayScreen() {
        Input().findControl = [this](const std::string& name) -> std::optional<Vector2> {
            auto found = controls.find(name);
            if (found == controls.end()) return {};
            return found->second;
        };
        Input().UseKeysAsFingers(R"({
            "free": "Tab", "capture": ["Look"], "look": ["Look"],
            "keys": {"MouseLeft": ["Trigger", "Fire"], "Space": ["Jump"], "Shift+Delete": ["Fire"], "Q": ["Close"],
                     "Escape": ["Close", "Gear"],
                     "C": ["View", "!Wheel", "Chat"]},
            "pad": {"free": {"start": ["Gear"]}, "buttons": {"select": ["Fire"], "buttonEast": ["No"]},
                    "windows": {"select": ["Close"], "start": ["Gear"]}},
            "sticks": [{"keys": ["W", "S", "A", "D"], "controls": ["Stick"]}]})");
        world.Step(0.02);
    }

    // Runs a frame and returns the events of the fingers, such as "down 900,400, up 900,400".
    std::string Step() {
        world.Step(0.02);
        std::string events;
        for (auto& event : Input().PointerEvents()) {
            static constexpr const char* kinds[] = {"move", "down", "up", "cancel", "scroll"};
            events += std::string(events.empty() ? "" : ", ") + kinds[int(event.kind)] + " " +
                      std::to_string(int(event.position.x)) + "," + std::to_string(int(event.position.y));
        }
        return events;
    }
};

}  // namespace

TEST(KeyFingers, FollowTheKeysThatThePlayerHasChosen) {
    PlayScreen play;
    play.controls["Jump"] = {1000, 100};
    OwnKeys::Choose({{Key::Space, {Key::F, Key::G}}, {Key::MouseLeft, {}}});
    const auto press = [&](Key key) {
        Input().Press(key);
        Input().Release(key);
        const std::string first = play.Step();
        return first + play.Step();
    };
    for (const Key none : {Key::Space, Key::MouseLeft}) EXPECT_EQ(press(none), "");
    for (const Key own : {Key::F, Key::G}) EXPECT_NE(press(own), "");
}

TEST(KeyFingers, TheMouseLooksAroundAndGoesOnAfterEveryShot) {
    PlayScreen play;
    EXPECT_TRUE(Input().CursorLocked());
    Input().MoveMouse({10, 5});
    EXPECT_EQ(play.Step(), "down 900,400, move 910,405");
    Input().MoveMouse({2000, 0});
    EXPECT_EQ(play.Step(), "move 2910,405") << "there is no edge";

    Input().Press(Key::MouseLeft);
    Input().MoveMouse({1, 0});
    EXPECT_EQ(play.Step(), "up 2910,405, down 1100,200") << "the fire button may take the look area over";
    Input().MoveMouse({2, 0});
    EXPECT_EQ(play.Step(), "down 900,400, move 903,400") << "no motion is lost";
    Input().Release(Key::MouseLeft);
    EXPECT_EQ(play.Step(), "up 903,400, up 1100,200");
    EXPECT_EQ(play.Step(), "");
    Input().MoveMouse({2, 0});
    EXPECT_EQ(play.Step(), "down 900,400, move 902,400");
    play.world.RunRealSeconds(0.3);
    EXPECT_TRUE(Input().Touches().empty()) << "a resting mouse touches nothing";
}

TEST(KeyFingers, KeysTouchWhatCanBeTouched) {
    PlayScreen play;
    Input().Press(Key::Space);
    EXPECT_EQ(play.Step(), "") << "there is no jump button";
    Input().Press(Key::W);
    EXPECT_EQ(play.Step(), "down 200,200, move 200,920");
    Input().Press(Key::D);
    EXPECT_EQ(play.Step(), "move 709,709");
    Input().Release(Key::W);
    Input().Release(Key::D);
    EXPECT_EQ(play.Step(), "up 709,709");

    play.controls["Jump"] = {50, 50};
    Input().Press(Key::Space);
    Input().Release(Key::Space);
    EXPECT_EQ(play.Step(), "");
    Input().Press(Key::Space);
    Input().Release(Key::Space);
    EXPECT_EQ(play.Step(), "down 50,50") << "a tap between two frames";
    EXPECT_EQ(play.Step(), "up 50,50");

    Input().Press(Key::Delete);
    Input().Release(Key::Delete);
    EXPECT_EQ(play.Step(), "") << "only with Shift";
    Input().Press(Key::RightShift);
    Input().Press(Key::Delete);
    EXPECT_EQ(play.Step(), "down 1100,200");
    Input().Release(Key::Delete);
    EXPECT_EQ(play.Step(), "up 1100,200");
}

TEST(KeyFingers, KeysOfOneSlowFrameKeepTheirOrder) {
    PlayScreen play;
    play.controls = {{"Jump", {50, 50}}, {"Close", {40, 40}}, {"View", {30, 30}}};
    const auto type = [&](std::initializer_list<Key> keys) {
        for (const Key key : keys) {
            Input().Press(key);
            Input().Release(key);
        }
        return play.Step();
    };
    EXPECT_EQ(type({Key::Space, Key::Q, Key::C}), "down 50,50, down 40,40, down 30,30");
    EXPECT_EQ(play.Step(), "up 50,50, up 40,40, up 30,30");
    EXPECT_EQ(type({Key::C, Key::Q, Key::Space}), "down 30,30, down 40,40, down 50,50");
    play.Step();
    EXPECT_EQ(type({Key::Q, Key::Q}), "down 40,40");
    EXPECT_EQ(play.Step(), "up 40,40, down 40,40");
    EXPECT_EQ(play.Step(), "up 40,40");
    Input().Press(Key::Space);
    play.Step();
    Input().Release(Key::Space);
    EXPECT_EQ(type({Key::Q}), "up 50,50, down 40,40") << "a key that was held is let go first";
}

// Players type the codes of their friends faster than slow machines draw frames.
TEST(KeyFingers, TypeEachDigitOfACodeInItsTurn) {
    PlayScreen play;
    Input().UseKeysAsFingers(R"({"capture": ["Look"], "keys": {"1": ["1"], "4": ["4"], "6": ["6"]}})");
    play.controls = {{"1", {1, 0}}, {"4", {4, 0}}, {"6", {6, 0}}};
    for (const int rate : {3, 8, 12, 60}) {
        for (const double pause : {0.03, 0.06, 0.1}) {
            std::string typed;
            double now = 0, next = 0;
            int changes = 0;
            constexpr Key code[] = {Key::Digit1, Key::Digit1, Key::Digit6, Key::Digit4, Key::Digit1};
            for (; now < 3; now += 1.0 / rate) {
                for (; next <= now && changes < 10; next += pause, ++changes)
                    changes % 2 == 0 ? Input().Press(code[changes / 2]) : Input().Release(code[changes / 2]);
                play.world.Step(1.0 / rate);
                for (const PointerEvent& event : Input().PointerEvents())
                    if (event.kind == PointerEvent::Kind::Up) typed += std::to_string(int(event.position.x));
            }
            EXPECT_EQ(typed, "11641") << rate << " pictures a second, " << pause;
        }
    }
}

TEST(KeyFingers, AFingerThatTremblesOnATriggerPressesOnce) {
    PlayScreen play;
    Input().UseKeysAsFingers(R"({"capture": ["Look"], "pad": {"buttons": {"rightTrigger": ["Fire"]}}})");
    const int pad = Input().PlugIn("Gamepad", "Pad");
    std::string touched;
    for (const float value : {0.3f, 0.52f, 0.48f, 0.51f, 0.47f, 0.53f, 0.2f}) {
        Input().SetControl("<Gamepad>/rightTrigger", value, pad);
        touched += play.Step() + ";";
    }
    EXPECT_EQ(touched, ";down 1100,200;;;;;up 1100,200;");
}

TEST(KeyFingers, APadsButtonsDoOneThingInPlayAndAnotherInWindows) {
    PlayScreen play;
    const int pad = Input().PlugIn("Gamepad", "Pad");
    const auto press = [&](float value) { Input().SetControl("<Gamepad>/select", value, pad); };
    press(1);
    EXPECT_EQ(play.Step(), "down 1100,200");
    EXPECT_FALSE(Input().PadChoosesControls());
    press(0);
    EXPECT_EQ(play.Step(), "up 1100,200");
    play.controls = {{"Fire", {1100, 200}}, {"Close", {40, 40}}};
    press(1);
    EXPECT_EQ(play.Step(), "down 40,40");
    EXPECT_TRUE(Input().PadChoosesControls());
}

// Start frees the pad's choice among all controls on the screen, and B returns to the game.
TEST(KeyFingers, APadFreesTheChoiceAndPlaysOn) {
    PlayScreen play;
    play.controls["Gear"] = {40, 700};
    play.controls["No"] = {600, 500};  // the button that turns an offer down
    const int pad = Input().PlugIn("Gamepad", "Pad");
    const InputDevice& device = *Input().Gamepads().front();
    const auto press = [&](Key key) {
        Input().Press(key, pad);
        std::string touched = play.Step();
        const bool heard = Input().Held(key) || device.Read("start").x + device.Read("buttonEast").x > 0;
        Input().Release(key, pad);
        touched += play.Step();
        return touched + (heard ? "heard" : "");
    };
    Input().SetControl("<Gamepad>/leftStick/y", 1, pad);
    Input().SetControl("<Gamepad>/rightStick/x", 1, pad);
    play.Step();
    play.Step();
    EXPECT_EQ(device.Read("leftStick"), Vector2(0, 1));

    press(Key::PadStart);
    EXPECT_TRUE(Input().PadChoosesControls());
    EXPECT_FALSE(Input().CursorLocked());
    EXPECT_EQ(device.Read("leftStick"), Vector2()) << "the game doesn't hear the pad";
    EXPECT_EQ(play.Step(), "");
    Input().Press(Key::Space);
    play.Step();
    EXPECT_TRUE(Input().Held(Key::Space)) << "but it hears the keys";

    const std::string touched = press(Key::PadB);
    EXPECT_EQ(touched.find("600,500"), std::string::npos) << "he has answered no offer";
    EXPECT_EQ(touched.find("40,700"), std::string::npos) << "and opened no settings";
    EXPECT_FALSE(Input().PadChoosesControls());
    EXPECT_EQ(device.Read("leftStick"), Vector2(0, 1)) << "he walks on";
    EXPECT_NE(press(Key::PadB).find("down 600,500"), std::string::npos);

    press(Key::PadStart);
    play.controls["Close"] = {40, 40};  // closes a small window beside the game
    EXPECT_NE(press(Key::PadB).find("down 40,40"), std::string::npos);
    EXPECT_FALSE(Input().PadChoosesControls());
    play.controls.erase("Close");

    press(Key::PadStart);
    EXPECT_NE(press(Key::PadStart).find("down 40,700"), std::string::npos) << "twice, it opens the settings";
    const Vector2 look = play.controls["Look"];
    play.controls.erase("Look");
    play.Step();
    play.controls["Look"] = look;
    play.Step();
    EXPECT_FALSE(Input().PadChoosesControls()) << "the window has closed";
}

TEST(KeyFingers, AShortPressThatFreesTheChoiceEnds) {
    PlayScreen play;
    const int pad = Input().PlugIn("Gamepad", "Pad");
    Input().Press(Key::PadStart, pad);
    Input().Release(Key::PadStart, pad);
    play.Step();
    EXPECT_TRUE(Input().PadChoosesControls());
    play.Step();
    EXPECT_EQ(Presses::Current().PushedOn(*Input().Gamepads().front()).Read("start").x, 0);
}

TEST(KeyFingers, ThePointerIsFreeInMenusAndWhenAskedFor) {
    PlayScreen play;
    Input().Press(Key::Tab);
    play.Step();
    EXPECT_FALSE(Input().CursorLocked());
    Input().Release(Key::Tab);
    Input().MoveMouseTo({300, 300});
    Input().Press(Key::MouseLeft);
    EXPECT_EQ(play.Step(), "move 300,300, down 300,300") << "an ordinary click";
    Input().Release(Key::MouseLeft);
    play.Step();

    const Vector2 look = play.controls["Look"];
    play.controls.erase("Look");  // a menu opens
    play.Step();
    play.controls["Look"] = look;
    play.Step();
    EXPECT_TRUE(Input().CursorLocked()) << "back in play";
    play.controls.clear();
    play.Step();
    EXPECT_FALSE(Input().CursorLocked());
}

// One key or pad button may be bound to a control on the screen and to the game. Each press must reach only one of
// them.
TEST(KeyFingers, EachPressIsForOne) {
    PlayScreen play;
    const int pad = Input().PlugIn("Gamepad", "Pad");
    const auto press = [&](Key key) {
        Input().Press(key);
        const std::string touched = play.Step();
        const bool heard = Input().Held(key) || Input().Pressed(key);
        Input().Release(key);
        play.Step();
        return std::string(heard ? "game" : "") + (touched.empty() ? "" : "control");
    };
    struct Case {
        const char *there, *taker;
    };
    for (const auto& [there, taker] :
         {Case{"", "game"}, {"View", "control"}, {"Chat", "control"}, {"Wheel", "game"}, {"Jump", "game"}}) {
        play.controls = {{"Look", {900, 400}}, {there, {50, 50}}, {"Chat", {60, 60}}};
        if (std::string_view(there).empty()) play.controls.erase("Chat");
        if (std::string_view(there) == "Jump") play.controls.erase("Chat");
        EXPECT_EQ(press(Key::C), taker) << there;
        EXPECT_EQ(Presses::Current().IsKeyElsewhere("Chat"), std::string_view(there) == "Wheel") << there;
    }

    const auto push = [&](const char* control, float value) {
        Input().SetControl(std::string("<Gamepad>/") + control, value, pad);
        play.Step();
        return Input().Gamepads().front()->Read(control).x;
    };
    play.controls = {{"Look", {900, 400}}};
    EXPECT_EQ(push("select", 1), 1);
    push("select", 0);
    play.controls["Fire"] = {1100, 200};
    EXPECT_EQ(push("select", 1), 0);
    play.controls.erase("Fire");
    play.Step();
    EXPECT_EQ(Input().Gamepads().front()->Read("select").x, 0) << "the press was for the button that it ended";
}

TEST(KeyFingers, BehindAWindowNothingIsHeardAndWhatClosedItIsNotEither) {
    PlayScreen play;
    const int pad = Input().PlugIn("Gamepad", "Pad");
    const auto push = [&](const char* control, float value) {
        Input().SetControl(std::string("<Gamepad>/") + control, value, pad);
    };
    const InputDevice& device = *Input().Gamepads().front();
    Input().Press(Key::W);
    push("leftStick/y", 1);
    play.Step();
    Input().CoverGame(true);
    play.controls = {{"Close", {40, 40}}};
    play.Step();
    EXPECT_FALSE(Input().Held(Key::W));
    EXPECT_EQ(device.Read("leftStick"), Vector2());
    EXPECT_EQ(Presses::Current().PushedOn(device).Read("leftStick"), Vector2(0, 1));
    push("leftShoulder", 1);
    Input().Press(Key::Q);
    EXPECT_EQ(play.Step(), "down 40,40");
    EXPECT_EQ(device.Read("leftShoulder").x, 0);
    Input().CoverGame(false);
    play.controls = {{"Look", {900, 400}}};
    play.Step();
    EXPECT_FALSE(Input().Held(Key::Q) || Input().Pressed(Key::Q));
    EXPECT_EQ(device.Read("leftShoulder").x, 0);
    EXPECT_TRUE(Input().Held(Key::W)) << "he walks on";
    EXPECT_EQ(device.Read("leftStick"), Vector2(0, 1));
    push("leftShoulder", 0);
    play.Step();
    push("leftShoulder", 1);
    play.Step();
    EXPECT_EQ(device.Read("leftShoulder").x, 1);
}

TEST(KeyFingers, WhoWritesHasAFreePointerUntilHisClickIsDone) {
    PlayScreen play;
    Input().SetTyping(true);
    play.Step();
    EXPECT_FALSE(Input().CursorLocked());
    Input().MoveMouse({3, 2});
    EXPECT_EQ(play.Step().substr(0, 4), "move");
    Input().Press(Key::MouseLeft);
    EXPECT_EQ(play.Step().substr(0, 4), "down");
    Input().SetTyping(false);  // the player clicked beside the text field
    EXPECT_EQ(play.Step(), "");
    EXPECT_FALSE(Input().CursorLocked());
    Input().Release(Key::MouseLeft);
    EXPECT_EQ(play.Step().substr(0, 2), "up");
    EXPECT_TRUE(Input().CursorLocked());
}
