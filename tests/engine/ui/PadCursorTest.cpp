#include "engine/ui/PadCursor.h"

#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Widgets.h"
#include "support/TestWorld.h"

using namespace engine;

namespace {

// A menu that a player uses with a gamepad.
class PadCursorTest : public testing::Test {
protected:
    PadCursorTest() { Input().UseKeysAsFingers("{}"); }

    Button& Add(GameObject& parent, const char* name, Vector2 place) {
        Button& button = Widgets::MakeButton(parent, name, name);
        button.GetComponent<CanvasRect>()->Pin({0, 1}, place, {100, 60});
        return button;
    }
    void Press(const char* control) {
        Input().SetControl(std::string("<Gamepad>/") + control, 1, pad);
        world.RunFrames(3);
        Input().SetControl(std::string("<Gamepad>/") + control, 0, pad);
        world.RunFrames(3);
    }
    std::string Chosen() { return Canvases().Pad().Chosen() ? Canvases().Pad().Chosen()->name : ""; }

    TestWorld world;
    const int pad = Input().PlugIn("Gamepad", "Pad");
    GameObject& menu = CreateCanvas("Menu").gameObject;
};

TEST_F(PadCursorTest, NeverLandsOnWhatIsCoveredOrCannotBeSeen) {
    for (int i = 0; i < 8; ++i) Add(menu, std::to_string(i).c_str(), {20, -20 - 80 * float(i)});
    const auto get = [&](const char* name) -> GameObject& { return menu.GetTransform().Find(name)->gameObject; };
    get("1").GetComponent<Button>()->SetInteractable(false);
    get("2").AddComponent<CanvasGroup>().alpha = 0;
    get("3").GetComponent<CanvasRect>()->SetAnchoredPosition({-300, -260});
    Widgets::Panel(menu, "Cover").GetRect().Pin({0, 1}, {0, -320}, {300, 100});
    world.RunFrames(1);
    EXPECT_EQ(Chosen(), "");
    Press("dpad/down");
    world.RunRealSeconds(0.5);
    std::string way = Chosen();
    for (int i = 0; i < 4; ++i) {
        Press("dpad/down");
        way += Chosen();
    }
    EXPECT_EQ(way, "05677");

    get("7").SetActive(false);
    world.RunRealSeconds(0.5);
    EXPECT_EQ(Chosen(), "0") << "something is always chosen";
}

TEST_F(PadCursorTest, PressesOnlyWhatItFrames) {
    int clicks = 0;
    Button& button = Add(menu, "Delete", {20, -20});
    button.OnClick.Add(button, [&] { ++clicks; });
    const auto press = [&](Key key, int device) {
        Input().Press(key, device);
        world.RunFrames(3);
        Input().Release(key, device);
        world.RunRealSeconds(0.5);
    };
    press(Key::PadA, pad);
    EXPECT_EQ(Chosen(), "Delete");
    Input().MoveMouseTo({900, 300});
    press(Key::MouseLeft, 0);
    press(Key::PadA, pad);
    EXPECT_EQ(clicks, 0) << "the mouse was used last, so there was no frame";
    press(Key::PadA, pad);
    EXPECT_EQ(clicks, 1);
}

TEST_F(PadCursorTest, CountsEachPressOfASlowFrame) {
    int clicks = 0;
    Button& button = Add(menu, "More", {20, -20});
    button.OnClick.Add(button, [&] { ++clicks; });
    Press("dpad/down");
    world.RunRealSeconds(0.5);
    for (int i = 0; i < 4; ++i) {
        Input().Press(Key::PadA, pad);
        Input().Release(Key::PadA, pad);
        world.RunFrames(1, 0.12);
    }
    world.RunFrames(4, 0.12);
    EXPECT_EQ(clicks, 4);
}

TEST_F(PadCursorTest, PullsListsAlongAndMovesSliders) {
    ScrollView& list = Widgets::MakeScrollView(menu, "List");
    list.GetComponent<CanvasRect>()->Pin({0, 1}, {20, -120}, {400, 300});
    for (int i = 0; i < 20; ++i) Widgets::MakeButton(list.content->gameObject, std::to_string(i), "");
    Slider& slider = Widgets::MakeSlider(menu, "Slider", 0, 40);
    slider.GetComponent<CanvasRect>()->Pin({0, 1}, {20, -20}, {300, 60});
    Add(menu, "Below", {20, -460});
    world.RunFrames(2);
    Canvases().Select(&slider.gameObject);
    Press("dpad/right");
    Press("dpad/right");
    Input().Press(Key::PadA);
    Input().Release(Key::PadA);
    world.RunFrames(3);
    EXPECT_EQ(Chosen(), "Slider");
    EXPECT_FLOAT_EQ(slider.Value(), 4);
    Add(menu, "Reset", {340, -20});
    Input().SetControl("<Gamepad>/dpad/right", 1, pad);
    world.RunRealSeconds(4);
    EXPECT_FLOAT_EQ(slider.Value(), 40);
    EXPECT_EQ(Chosen(), "Slider") << "the direction is still held";
    Input().SetControl("<Gamepad>/dpad/right", 0, pad);
    world.RunFrames(3);
    Press("dpad/right");
    EXPECT_EQ(Chosen(), "Reset");
    Press("dpad/left");
    for (int i = 0; i < 20; ++i) {
        Press("dpad/down");
        EXPECT_EQ(Chosen(), std::to_string(i));
        EXPECT_TRUE(FindTapPoint(Chosen())) << i;
    }
    Press("dpad/down");
    EXPECT_EQ(Chosen(), "Below");
    EXPECT_FLOAT_EQ(list.Position().y, 0);
}

// The two may be buttons below a text field, for example.
TEST_F(PadCursorTest, TakesTheLeftOneOfTwoThatAreEquallyNear) {
    const std::pair<const char*, Vector2> below[] = {{"Save", {20, -200}}, {"Back", {180, -200}}};
    for (int order = 0; order < 2; ++order) {  // in both orders of creation
        GameObject& own = CreateCanvas("Window").gameObject;
        for (const int each : {order, 1 - order}) Add(own, below[each].first, below[each].second);
        GameObject& above = Add(own, "Above", {100, -20}).gameObject;
        Canvases().Select(&above);
        world.RunFrames(2);
        Press("dpad/down");
        EXPECT_EQ(Chosen(), "Save");
        Destroy(own);
        world.RunFrames(2);
    }
}

// A player may still push the stick to walk when a choice opens. That must not move the choice, or it would be at the
// other end of the menu at once.
TEST_F(PadCursorTest, WhatIsHeldFromBeforeMovesNothing) {
    Input().UseKeysAsFingers(R"({"capture": ["Look"], "pad": {"free": {"start": ["Gear"]}}})");
    for (int i = 0; i < 4; ++i) Add(menu, i == 1 ? "Gear" : std::to_string(i).c_str(), {20, -20 - 80 * float(i)});
    Widgets::Panel(menu, "Look").GetRect().Pin({1, 1}, {0, 0}, {500, 500});
    Input().SetControl("<Gamepad>/leftStick/y", -1, pad);
    world.RunRealSeconds(0.5);
    Press("start");
    world.RunRealSeconds(1);
    EXPECT_EQ(Chosen(), "Gear");
    Input().SetControl("<Gamepad>/leftStick/y", 0, pad);
    world.RunFrames(2);
    Input().SetControl("<Gamepad>/leftStick/y", -1, pad);
    world.RunFrames(2);
    EXPECT_EQ(Chosen(), "2");
}

TEST_F(PadCursorTest, AStickThatTremblesMovesTheChoiceOnce) {
    for (int i = 0; i < 16; ++i)
        Add(menu, std::to_string(i).c_str(), {20 + 120 * float(i % 4), -20 - 80 * float(i / 4)});
    const auto push = [&](Vector2 way) {
        Input().SetControl("<Gamepad>/leftStick/x", way.x, pad);
        Input().SetControl("<Gamepad>/leftStick/y", way.y, pad);
        world.RunFrames(1);
    };
    Press("dpad/down");
    world.RunRealSeconds(0.5);
    ASSERT_EQ(Chosen(), "0");
    for (int i = 0; i < 5; ++i) {
        push({0.52f, 0});
        push({0.48f, 0});
    }
    EXPECT_EQ(Chosen(), "1") << "pushed halfway";
    push({0, 0});
    for (int i = 0; i < 5; ++i) {
        push({0.7f, -0.68f});
        push({0.68f, -0.7f});
    }
    EXPECT_EQ(Chosen(), "2") << "pushed between right and down";
}

TEST_F(PadCursorTest, PressesLikeAFingerAndGoesBackLikeEscape) {
    std::string heard;
    Button& button = Add(menu, "Go", {20, -20});
    button.OnClick.Add(button, [&] { heard += "go "; });
    Button& back = Add(menu, "Back", {200, -20});
    back.OnClick.Add(back, [&] { heard += "back "; });
    Input().UseKeysAsFingers(R"({"keys": {"Escape": ["Back"]}})");
    const auto press = [&](Key key) {
        Input().Press(key, pad);
        world.RunFrames(2);
        Input().Release(key, pad);
        world.RunFrames(3);
    };
    press(Key::PadA);
    EXPECT_EQ(heard, "") << "the first touch of the pad only shows the choice";
    world.RunRealSeconds(0.5);
    EXPECT_EQ(Chosen(), "Go");
    press(Key::PadA);
    press(Key::PadB);
    press(Key::PadA);
    EXPECT_EQ(heard, "go back go ");
    EXPECT_TRUE(Input().UsesPad()) << "the signs on the screen are still those of gamepads";

    InputField& field = Widgets::MakeInputField(menu, "Name", "");
    field.confirm = button;
    world.RunFrames(2);
    Canvases().Select(&field.gameObject);
    press(Key::PadB);
    EXPECT_EQ(heard, "go back go back ") << "the window that asks for a text closes with it";
    EXPECT_TRUE(Input().UsesPad());
}

}  // namespace
