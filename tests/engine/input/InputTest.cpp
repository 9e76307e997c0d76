#include "engine/input/Input.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "support/TestWorld.h"

using namespace engine;

namespace {

SDL_Event KeyEvent(Uint32 type, SDL_Scancode key, bool repeat = false) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym.scancode = key;
    event.key.repeat = repeat;
    return event;
}

SDL_Event FingerEvent(Uint32 type, SDL_FingerID finger, float x, float y) {
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = finger;
    event.tfinger.x = x;
    event.tfinger.y = y;
    return event;
}

SDL_Event MotionEvent(int x, int y, int byX, int byY) {
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = x;
    event.motion.y = y;
    event.motion.xrel = byX;
    event.motion.yrel = byY;
    return event;
}

SDL_Event ButtonEvent(Uint32 type, int x, int y) {
    SDL_Event event{};
    event.type = type;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x;
    event.button.y = y;
    return event;
}

SDL_Event WindowEvent(SDL_WindowEventID change) {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = Uint8(change);
    return event;
}

SDL_Event FocusEvent(bool on) { return WindowEvent(on ? SDL_WINDOWEVENT_FOCUS_GAINED : SDL_WINDOWEVENT_FOCUS_LOST); }

using Kind = PointerEvent::Kind;

std::vector<std::pair<Kind, int>> Events() {
    std::vector<std::pair<Kind, int>> events;
    for (auto& event : Input().PointerEvents()) events.emplace_back(event.kind, event.pointer);
    return events;
}

}  // namespace

TEST(Input, AKeyTappedBetweenTwoFramesIsHeldForOne) {
    TestWorld world;
    Input().Handle(KeyEvent(SDL_KEYDOWN, SDL_SCANCODE_W));
    Input().Press(Key::Space);
    Input().Release(Key::Space);
    EXPECT_FALSE(Input().Pressed(Key::W)) << "before the frame";
    world.Step(0.01);
    EXPECT_TRUE(Input().Pressed(Key::W) && Input().Held(Key::W));
    EXPECT_EQ(Input().FirstPressed(), Key::W);
    EXPECT_TRUE(Input().Pressed(Key::Space) && Input().Held(Key::Space) && !Input().Released(Key::Space));
    EXPECT_EQ(Input().Axis("Vertical"), 1);

    world.Step(0.01);
    EXPECT_TRUE(!Input().Pressed(Key::W) && Input().Held(Key::W));
    EXPECT_TRUE(!Input().Pressed(Key::Space) && !Input().Held(Key::Space) && Input().Released(Key::Space));
    EXPECT_FALSE(Input().Held(Key(123456))) << "a stored binding may be damaged";
}

// Presses that are shorter than a frame last for one. What follows them in the same frame keeps its order, and nothing
// stays pressed.
TEST(Input, ShortPressesOfOneFrameAreToldInTurn) {
    TestWorld world;
    const auto tap = [] {
        Input().Press(Key::Space);
        Input().Release(Key::Space);
    };
    const auto step = [&] {
        world.Step(0.01);
        return std::string(Input().Released(Key::Space) ? "released " : "") +
               (Input().Pressed(Key::Space) ? "pressed " : "") + (Input().Held(Key::Space) ? "held" : "");
    };
    tap();
    tap();
    EXPECT_EQ(step(), "pressed held");
    EXPECT_EQ(step(), "released pressed held");
    EXPECT_EQ(step(), "released ");
    for (int i = 0; i < 100; ++i) tap();
    for (int i = 0; i < 4; ++i) step();
    EXPECT_EQ(step(), "") << "it goes on after the player has stopped";

    Input().MoveMouseTo({100, 100});
    Input().Press(Key::MouseLeft);
    Input().Release(Key::MouseLeft);
    Input().MoveMouseTo({700, 100});
    world.Step(0.01);
    EXPECT_EQ(Events(), (std::vector<std::pair<Kind, int>>{{Kind::Move, -1}, {Kind::Down, -1}}));
    world.Step(0.01);
    EXPECT_EQ(Events(), (std::vector<std::pair<Kind, int>>{{Kind::Up, -1}, {Kind::Move, -1}}));
    EXPECT_EQ(Input().PointerEvents().front().position, Vector2(100, 100)) << "the click is elsewhere";

    const int pad = Input().PlugIn("Gamepad", "Pad");
    for (const float value : {0.4f, 0.9f, 0.3f, 0.0f}) Input().SetControl("<Gamepad>/rightTrigger", value, pad);
    Input().Press(Key::PadA, pad);
    Input().Release(Key::PadA, pad);
    Input().Press(Key::PadA, pad);
    world.Step(0.01);
    EXPECT_EQ(Input().Axis("RT"), 0.9f) << "a trigger passes through all values on its way";
    Input().Unplug(pad);
    world.RunFrames(3, 0.01);
    EXPECT_EQ(Input().Axis("RT"), 0);
    EXPECT_FALSE(Input().Held(Key::PadA)) << "the gamepad was pulled out while the button was held";
}

TEST(Input, KeysKeepTheirStoredNumbersAndNames) {
    for (auto [key, number, name] : {std::tuple(Key::W, 119, "W"),
                                     {Key::Digit0, 48, "0"},
                                     {Key::Numpad9, 209, "Numpad9"},
                                     {Key::LeftShift, 230, "LeftShift"},
                                     {Key::F12, 251, "F12"},
                                     {Key::MouseMiddle, 262, "MouseMiddle"},
                                     {Key::PadRightStick, 279, "PadRightStick"}}) {
        EXPECT_EQ(int(key), number);
        EXPECT_EQ(KeyName(key), name);
        EXPECT_EQ(KeyFromName(name), key);
    }
}

TEST(Input, FingersAreFollowedFromTouchToLift) {
    TestWorld world;
    Input().SetScreenSize({1000, 500});
    Input().Handle(FingerEvent(SDL_FINGERDOWN, 77, 0.1f, 0.1f));
    Input().Handle(FingerEvent(SDL_FINGERDOWN, 99, 0.5f, 0.5f));
    Input().Handle(FingerEvent(SDL_FINGERUP, 99, 0.5f, 0.5f));
    world.Step(0.01);
    ASSERT_EQ(Input().Touches().size(), 2u);
    EXPECT_EQ(Input().Touches()[0].position, Vector2(100, 450));
    EXPECT_EQ(Input().Touches()[1].phase, Touch::Phase::Began) << "a tap shorter than a frame still begins";
    EXPECT_EQ(Events(), (std::vector<std::pair<Kind, int>>{{Kind::Down, 0}, {Kind::Down, 1}}));

    Input().Handle(FingerEvent(SDL_FINGERMOTION, 77, 0.2f, 0.1f));
    world.Step(0.01);
    EXPECT_EQ(Input().Touches()[0].phase, Touch::Phase::Moved);
    EXPECT_EQ(Input().Touches()[0].delta, Vector2(100, 0));
    EXPECT_EQ(Input().Touches()[1].phase, Touch::Phase::Ended);

    Input().Handle(FingerEvent(SDL_FINGERDOWN, 123, 0.5f, 0.5f));
    world.Step(0.01);
    ASSERT_EQ(Input().Touches().size(), 2u);
    EXPECT_EQ(Input().Touches()[0].phase, Touch::Phase::Stationary);
    EXPECT_EQ(Input().Touches()[1].id, 1) << "the freed number is used again";

    // The desktop may take the fingers for a gesture of its own, and never tell that they were lifted. After the screen
    // was turned they would lie elsewhere.
    for (const auto change : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_SIZE_CHANGED}) {
        Input().Handle(FingerEvent(SDL_FINGERDOWN, 77, 0.2f, 0.1f));
        world.Step(0.01);
        EXPECT_TRUE(Input().Touches()[0].IsDown());
        Input().Handle(WindowEvent(change));
        Input().Handle(FingerEvent(SDL_FINGERUP, 77, 0.2f, 0.1f));
        world.Step(0.01);
        EXPECT_EQ(Events()[0], std::pair(Kind::Cancel, 0));
        world.Step(0.01);
        EXPECT_TRUE(Input().Touches().empty());
    }
}

TEST(Input, ACapturedMouseIsNoPointer) {
    TestWorld world;
    Input().SetScreenSize({1000, 500});
    Input().Handle(MotionEvent(100, 100, 5, 5));
    Input().Press(Key::MouseLeft);
    world.Step(0.01);
    EXPECT_EQ(Input().MousePosition(), Vector2(100, 400));
    EXPECT_EQ(Events(), (std::vector<std::pair<Kind, int>>{{Kind::Move, -1}, {Kind::Down, -1}}));

    Input().LockCursor(true);
    Input().Handle(MotionEvent(500, 250, 30, -20));
    Input().Scroll({0, 1});
    Input().Release(Key::MouseLeft);
    world.Step(0.01);
    EXPECT_EQ(Events(), (std::vector<std::pair<Kind, int>>{{Kind::Cancel, -1}})) << "what it held is let go";
    EXPECT_EQ(Input().MouseDelta(), Vector2(30, 20));
    EXPECT_EQ(Input().MousePosition(), Vector2(100, 400));
    EXPECT_TRUE(Input().Released(Key::MouseLeft));
}

TEST(Input, ATapIsNoClickOfTheCapturedMouse) {
    TestWorld world;
    Input().LockCursor(true);
    Input().Handle(FingerEvent(SDL_FINGERDOWN, 77, 0.1f, 0.1f));
    Input().Handle(ButtonEvent(SDL_MOUSEBUTTONDOWN, 300, 100));
    world.Step(0.01);
    EXPECT_FALSE(Input().Held(Key::MouseLeft));
    // The desktop may keep the end of a touch to itself.
    Input().Handle(ButtonEvent(SDL_MOUSEBUTTONDOWN, 300, 100));
    world.Step(0.01);
    EXPECT_TRUE(Input().Held(Key::MouseLeft)) << "a finger that is never lifted";
    Input().Handle(ButtonEvent(SDL_MOUSEBUTTONUP, 300, 100));
    Input().Handle(FingerEvent(SDL_FINGERDOWN, 78, 0.1f, 0.1f));
    Input().Handle(FingerEvent(SDL_FINGERUP, 78, 0.1f, 0.1f));
    Input().Handle(ButtonEvent(SDL_MOUSEBUTTONDOWN, 300, 100));
    world.Step(0.01);
    EXPECT_TRUE(Input().Held(Key::MouseLeft)) << "a click after a tap";
}

TEST(Input, AWornStickIsAtRestAndAPadThatIsPulledOutTakesItsSignsAlong) {
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER), 0);
    const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, 15, 0);
    ASSERT_GE(index, 0);
    {
        TestWorld world;
        SDL_Event event{};
        event.type = SDL_CONTROLLERDEVICEADDED;
        event.cdevice.which = index;
        Input().Handle(event);
        const int number = SDL_JoystickGetDeviceInstanceID(index);
        for (const auto& [pushed, isAtRest] : {std::pair(0.2f, true), {1.0f, false}}) {
            event = {};
            event.type = SDL_CONTROLLERAXISMOTION;
            event.caxis.which = number;
            event.caxis.value = Sint16(pushed * 32767);
            Input().Handle(event);
            world.Step(0.01);
            EXPECT_EQ(Input().Axis("Horizontal"), isAtRest ? 0 : 1);
            EXPECT_EQ(Input().UsesPad(), !isAtRest);
        }
        Input().Unplug(Input().PlugIn("Gamepad", "one that lies on the table"));
        world.Step(0.01);
        EXPECT_TRUE(Input().UsesPad());
        event = {};
        event.type = SDL_CONTROLLERDEVICEREMOVED;
        event.cdevice.which = number;
        Input().Handle(event);
        world.Step(0.01);
        EXPECT_EQ(Input().Axis("Horizontal"), 0);
        EXPECT_FALSE(Input().UsesPad());
    }
    SDL_JoystickDetachVirtual(index);
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

TEST(Input, TheMouseTurnsNobodyWhileAnotherWindowHasTheFocusAndClicksWhereItIsFreed) {
    TestWorld world;
    Input().SetScreenSize({1000, 500});
    Input().LockCursor(true);
    for (const bool focused : {true, false, true}) {
        Input().Handle(FocusEvent(focused));
        Input().Handle(MotionEvent(500, 250, 30, -20));
        world.Step(0.01);
        EXPECT_EQ(Input().HoldsMouse(), focused);
        EXPECT_EQ(Input().MouseDelta(), focused ? Vector2(30, 20) : Vector2::Zero);
    }
    Input().LockCursor(false);
    EXPECT_FALSE(Input().HoldsMouse());
    Input().Handle(ButtonEvent(SDL_MOUSEBUTTONDOWN, 300, 100));
    world.Step(0.01);
    ASSERT_FALSE(Input().PointerEvents().empty());
    EXPECT_EQ(Input().PointerEvents().back().kind, Kind::Down);
    EXPECT_EQ(Input().PointerEvents().back().position, Vector2(300, 400));

    // A picture that fills only the middle half of the window.
    Input().SetScreenSize({1000, 500}, {0.25f, 0, 0.5f, 1});
    Input().Handle(FingerEvent(SDL_FINGERDOWN, 1, 0.5f, 0.5f));
    Input().Handle(FingerEvent(SDL_FINGERDOWN, 2, 0.75f, 1));
    world.Step(0.01);
    EXPECT_EQ(Input().Touches()[0].position, Vector2(500, 250));
    EXPECT_EQ(Input().Touches()[1].position, Vector2(1000, 0));
}

TEST(Input, ATextFieldKeepsTheKeyboardFromTheGame) {
    TestWorld world;
    Input().Press(Key::W);
    world.Step(0.01);
    Input().SetTyping(true);
    Input().Type("ä");
    Input().Handle(KeyEvent(SDL_KEYDOWN, SDL_SCANCODE_BACKSPACE));
    Input().Handle(KeyEvent(SDL_KEYDOWN, SDL_SCANCODE_BACKSPACE, true));
    Input().Type("b");
    Input().Press(Key::S);
    Input().Press(Key::MouseLeft);
    world.Step(0.01);
    EXPECT_TRUE(Input().Released(Key::W)) << "the player would walk on for ever";
    EXPECT_FALSE(Input().Held(Key::S));
    EXPECT_TRUE(Input().Held(Key::MouseLeft));
    std::string typed;
    for (auto& each : Input().TypedKeys())
        typed += each.text.empty() ? "<" + std::string(KeyName(each.key)) + ">" : each.text;
    EXPECT_EQ(typed, "ä<Backspace><Backspace>b<S>");

    Input().SetTyping(false);
    Input().Type("c");
    Input().Press(Key::D);
    world.Step(0.01);
    EXPECT_TRUE(Input().Held(Key::D) && Input().TypedKeys().empty());
}

TEST(Input, KeysReachNothingBelowAWindow) {
    TestWorld world;
    Input().Press(Key::W);
    world.Step(0.01);
    Input().CoverGame(true);
    Input().CoverGame(true);  // a second window above the first
    world.Step(0.01);
    EXPECT_TRUE(Input().Released(Key::W));
    Input().Press(Key::H);
    Input().Press(Key::MouseLeft);
    world.Step(0.01);
    EXPECT_FALSE(Input().Held(Key::H) || Input().Pressed(Key::H));
    EXPECT_TRUE(Input().WentDown(Key::H)) << "it may still touch the window's controls";
    EXPECT_TRUE(Input().Held(Key::MouseLeft));
    Input().CoverGame(false);
    Input().Release(Key::H);
    world.Step(0.01);
    EXPECT_FALSE(Input().Held(Key::W));
    Input().CoverGame(false);
    world.Step(0.01);
    EXPECT_TRUE(Input().Held(Key::W)) << "the finger never left it";
    EXPECT_FALSE(Input().Held(Key::H));
}
