#include "engine/input/InputActions.h"

#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "support/TestWorld.h"

using namespace engine;

namespace {

constexpr const char* driving = R"({
    "name": "Driving",
    "schemes": [{"name": "Gamepad", "devices": ["Gamepad"]}, {"name": "Keyboard", "devices": ["Keyboard", "Mouse"]}],
    "maps": {"Input": {"actions": {
        "Gas": {"bindings": {"Keyboard": ["<Keyboard>/w", "<Keyboard>/upArrow"], "Gamepad": ["<Gamepad>/rightTrigger"]}},
        "Steer": {"bindings": {
            "Keyboard": [{"negative": "<Keyboard>/a", "positive": "<Keyboard>/d"}],
            "Gamepad;Keyboard": ["<Gamepad>/leftStick/x"]}},
        "Pitch": {"type": "Button", "bindings": {"Gamepad": [{
            "negative": {"path": "<Gamepad>/leftStick/down", "deadZone": [0.3, 0.6]},
            "positive": {"path": "<Gamepad>/leftStick/up", "deadZone": [0.3, 0.6]}}]}},
        "Brake": {"type": "Button", "bindings": {"Keyboard": ["<Keyboard>/space"], "Gamepad": ["<Gamepad>/buttonEast"]}},
        "View": {"control": "Vector2", "bindings": {"": [{"path": "<Pointer>/delta", "scale": 0.5}]}},
        "Walk": {"type": "PassThrough", "control": "Vector2", "bindings": {"": [
            {"name": "WASD", "up": "<Keyboard>/w", "down": "<Keyboard>/s", "left": "<Keyboard>/a", "right": "<Keyboard>/d"}]}},
        "Zoom": {"scale": 0.1, "bindings": {"": ["<Mouse>/scroll/y"]}},
        "Held": {"type": "Button", "initialStateCheck": true, "bindings": {"": ["<Keyboard>/h"]}},
        "Free": {"bindings": {"Keyboard": [""]}}
    }}}
})";

struct Drive {
    TestWorld world;
    std::shared_ptr<InputActions> actions = InputActions::FromJson(driving);
    std::string heard;  // an "s", "p" or "c" for each call of started, performed and canceled

    InputAction& operator[](const char* name) { return *actions->FindAction(name); }
    InputAction& Listen(const char* name) {
        InputAction& action = (*this)[name];
        for (auto [event, letter] :
             {std::pair(&action.OnStarted, 's'), {&action.OnPerformed, 'p'}, {&action.OnCanceled, 'c'}})
            event->Add([this, letter = letter](const ActionContext&) { heard += letter; });
        return action;
    }
    std::string Step() {
        world.Step(0.01);
        return std::exchange(heard, {});
    }
};

}  // namespace

TEST(InputActions, PhasesFollowTheControls) {
    Drive drive;
    InputAction& brake = drive.Listen("Brake");
    Input().Press(Key::Space);
    EXPECT_EQ(drive.Step(), "") << "switched off";
    Input().Release(Key::Space);
    drive.Step();
    drive.actions->Enable();

    Input().Press(Key::Space);
    EXPECT_EQ(drive.Step(), "sp");
    EXPECT_TRUE(brake.Triggered() && brake.IsPressed());
    Input().Press(Key::PadB);
    Input().Release(Key::Space);
    EXPECT_EQ(drive.Step(), "") << "another control holds it";
    EXPECT_FALSE(brake.Triggered());
    Input().Release(Key::PadB);
    EXPECT_EQ(drive.Step(), "c");
    Input().Press(Key::Space);
    Input().Release(Key::Space);
    EXPECT_EQ(drive.Step(), "sp") << "a tap between two frames";
    EXPECT_EQ(drive.Step(), "c");

    drive.Listen("Gas");
    Input().SetControl("<Gamepad>/rightTrigger", 0.4f);
    EXPECT_EQ(drive.Step(), "sp");
    Input().SetControl("<Gamepad>/rightTrigger", 0.7f);
    EXPECT_EQ(drive.Step(), "p");
    EXPECT_EQ(drive["Gas"].Axis(), 0.7f);
    drive["Gas"].Disable();
    EXPECT_EQ(drive.heard, "c") << "switched off while under way";
    EXPECT_EQ(drive["Gas"].Axis(), 0);
}

TEST(InputActions, ValuesAreShapedOnTheirWay) {
    Drive drive;
    drive.actions->Enable();
    struct Case {
        const char* action;
        std::function<void()> act;
        Vector2 expected;
    };
    for (auto& [action, act, expected] : std::initializer_list<Case>{
             {"Steer", [] { Input().Press(Key::A); }, {-1, 0}},
             {"Steer", [] { Input().Press(Key::D); }, {0, 0}},
             {"Steer", [] { Input().SetControl("<Gamepad>/leftStick/x", 0.25f); }, {0.25f, 0}},
             {"Pitch", [] { Input().SetControl("<Gamepad>/leftStick/y", 0.4f); }, {0, 0}},
             {"Pitch", [] { Input().SetControl("<Gamepad>/leftStick/y", -0.8f); }, {-1, 0}},
             {"View",
              [] {
                  Input().MoveMouse({8, -4});
              },
              {4, -2}},
             {"View", [] {}, {0, 0}},
             {"Zoom",
              [] {
                  Input().Scroll({0, 3});
              },
              {0.3f, 0}},
             {"Walk", [] { Input().Press(Key::W); }, {0, 1}},
         }) {
        act();
        drive.Step();
        EXPECT_EQ(drive[action].Vector(), expected) << action;
    }
    Input().Release(Key::A);
    drive.Step();
    EXPECT_EQ(drive["Walk"].Vector(), Vector2(1, 1).Normalized());
}

TEST(InputActions, OnlyTheWantedBindingsAndDevicesCount) {
    Drive drive;
    drive.actions->Enable();
    drive.actions->bindingMask = "Gamepad";
    Input().Press(Key::W);
    drive.Step();
    EXPECT_EQ(drive["Gas"].Axis(), 0);

    const int first = Input().PlugIn("Gamepad", "First"), second = Input().PlugIn("Gamepad", "Second");
    EXPECT_EQ(Input().Gamepads().size(), 2u);
    drive.actions->devices = {second};
    drive.Listen("Gas");
    Input().SetControl("<Gamepad>/rightTrigger", 1, first);
    EXPECT_EQ(drive.Step(), "");
    Input().SetControl("<Gamepad>/rightTrigger", 0.5f, second);
    EXPECT_EQ(drive.Step(), "sp");
    EXPECT_EQ(drive["Gas"].Axis(), 0.5f);
    Input().Unplug(second);
    EXPECT_EQ(drive.Step(), "c") << "the car would drive on without a driver";
    EXPECT_EQ(Input().Gamepads().size(), 1u);
}

TEST(InputActions, AHeldControlCountsAtOnceOnlyWhereAskedFor) {
    Drive drive;
    Input().Press(Key::H);
    Input().Press(Key::Space);
    drive.Step();
    drive.actions->Enable();
    drive.Step();
    EXPECT_TRUE(drive["Held"].IsPressed());
    EXPECT_FALSE(drive["Brake"].IsPressed());
}

TEST(InputActions, CallbacksMaySwitchOffAndDropTheWholeSet) {
    Drive drive;
    drive.actions->Enable();
    InputAction& brake = drive.Listen("Brake");
    brake.OnStarted.Add([&](const ActionContext&) { drive.actions->Disable(); });
    Input().Press(Key::Space);
    EXPECT_EQ(drive.Step(), "sc");
    drive.actions->Enable();
    brake.OnCanceled.Add([&](const ActionContext&) { drive.actions.reset(); });
    Input().Release(Key::Space);
    Input().Press(Key::Space);
    drive.Step();
    EXPECT_EQ(drive.actions, nullptr);
    Input().Release(Key::Space);
    drive.Step();
}

TEST(InputActions, ABadTextSaysWhatIsWrong) {
    TestWorld world;
    for (auto [text, part] :
         {std::pair("{", "parse error"),
          {R"({"maps": {"A": {}}})", "actions"},
          {R"({"maps": {"A": {"actions": {"B": {"type": "Lever"}}}}})", "Lever"},
          {R"({"maps": {"A": {"actions": {"B": {"bindings": {"": ["Keyboard/w"]}}}}}})", "Keyboard/w"},
          {R"({"maps": {"A": {"actions": {"B": {"bindings": {"": [{"up": "<Keyboard>/w"}]}}}}}})", "down"}}) {
        try {
            InputActions::FromJson(text);
            ADD_FAILURE() << text;
        } catch (const std::runtime_error& error) {
            EXPECT_NE(std::string(error.what()).find(part), std::string::npos) << error.what();
        }
    }
}
