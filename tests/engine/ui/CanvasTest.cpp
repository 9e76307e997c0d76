#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "engine/render/Painter.h"
#include "engine/render/Window.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Widgets.h"
#include "support/TestWorld.h"

namespace engine {
namespace {

TEST(CanvasRects, HangOnTheirParentOnEveryScreen) {
    TestWorld world;
    auto& canvas = CreateCanvas("Hud");
    auto& corner = Widgets::Panel(canvas.gameObject, "Corner").GetRect();
    corner.Pin({1, 1}, {-16, -16}, {200, 100});
    auto& bar = Widgets::Panel(canvas.gameObject, "Bar").GetRect();
    bar.SetAnchors({0, 0}, {1, 0});
    bar.SetPivot({0.5f, 0});
    bar.SetSizeDelta({-40, 50});

    for (const Vector2 screen : {Vector2(1280, 720), Vector2(2400, 1080), Vector2(1024, 768)}) {
        ScreenPainter().size = screen;
        const float scale = std::min(screen.x / 1280, screen.y / 720);
        Vector3 corners[4];
        corner.GetWorldCorners(corners);
        EXPECT_EQ(corners[2], Vector3(screen.x - 16 * scale, screen.y - 16 * scale));
        EXPECT_EQ(corners[0], Vector3(screen.x - 216 * scale, screen.y - 116 * scale));
        EXPECT_NEAR(bar.Size().x, screen.x / scale - 40, 0.01f);
        EXPECT_TRUE(bar.ContainsScreenPoint({screen.x / 2, 10}));
        EXPECT_FALSE(bar.ContainsScreenPoint({screen.x / 2, 51 * scale}));
    }
    // When code sets the transform's position, the rectangle moves there and stays there.
    corner.transform.SetPosition({100, 100, 0});
    const Vector2 moved = corner.AnchoredPosition();
    bar.SetSizeDelta({-80, 50});
    EXPECT_LT(Vector3::Distance(corner.transform.Position(), {100, 100, 0}), 0.01f);
    EXPECT_EQ(corner.AnchoredPosition(), moved);
}

TEST(LayoutGroups, ArrangeAndFitTheirChildren) {
    TestWorld world;
    auto& canvas = CreateCanvas("Hud");
    auto& list = Widgets::Panel(canvas.gameObject, "List").GetRect();
    list.Pin({0, 1}, {0, 0}, {300, 10});
    auto& column = list.gameObject.AddComponent<VerticalLayout>();
    column.top = column.bottom = column.left = column.right = 10;
    column.spacing = 5;
    column.controlsWidth = column.expandsWidth = true;
    list.gameObject.AddComponent<SizeFitter>();
    CanvasRect* rows[3];
    for (auto& row : rows) {
        row = &Widgets::Panel(list.gameObject, "Row").GetRect();
        row->SetSizeDelta({50, 40});
    }
    EXPECT_EQ(list.Size(), Vector2(300, 150));
    EXPECT_EQ(rows[0]->Size(), Vector2(280, 40));
    EXPECT_NEAR(rows[0]->transform.Position().y - rows[2]->transform.Position().y, 90, 0.01f);
    rows[1]->gameObject.SetActive(false);
    EXPECT_EQ(list.Size(), Vector2(300, 105));

    auto& grid = Widgets::Place(canvas.gameObject, "Grid");
    grid.Pin({0, 0}, {0, 0}, {330, 0});
    auto& cells = grid.gameObject.AddComponent<GridLayout>();
    cells.spacing = cells.rowSpacing = 10;
    grid.gameObject.AddComponent<SizeFitter>();
    for (int i = 0; i < 7; ++i) Widgets::Place(grid.gameObject, "Cell");
    EXPECT_EQ(grid.Size(), Vector2(330, 320));
    grid.SetSizeDelta({390, 0});  // still three cells a row, but wider ones
    cells.fillsWidth = true;
    EXPECT_EQ(grid.Size(), Vector2(390, 3 * 370 / 3 + 20));
}

TEST(Controls, AnswerToPointersOnlyWhereTheyCanBeSeen) {
    TestWorld world;
    auto& canvas = CreateCanvas("Menu");
    auto& play = Widgets::MakeButton(canvas.gameObject, "PlayButton", "Play");
    int clicks = 0;
    play.OnClick.Add([&] { ++clicks; });
    world.Tap("PlayButton");
    EXPECT_EQ(clicks, 1);

    // A press that is dragged away from the button is no click.
    const Vector2 point = *FindTapPoint("PlayButton");
    Input().TouchDown(1, point);
    world.RunFrames(1);
    EXPECT_TRUE(play.IsPressed());
    Input().TouchMove(1, point + Vector2(400, 0));
    Input().TouchUp(1);
    world.RunFrames(2);
    EXPECT_FALSE(play.IsPressed());
    EXPECT_EQ(clicks, 1);

    auto& group = canvas.gameObject.AddComponent<CanvasGroup>();
    group.interactable = false;
    EXPECT_FALSE(FindTapPoint("PlayButton"));
    group.interactable = true;
    auto& cover = Widgets::Panel(CreateCanvas("Dialog", 5).gameObject, "Cover");
    cover.GetRect().Stretch();
    EXPECT_FALSE(FindTapPoint("PlayButton")) << "something lies above it";
    cover.isTarget = false;
    EXPECT_TRUE(FindTapPoint("PlayButton"));
}

TEST(Controls, IgnoreQuickClicksThatWereMeantForWhatStoodThereBefore) {
    TestWorld world;
    auto& menu = CreateCanvas("Menu").gameObject;
    std::string clicked;
    const auto add = [&](GameObject& parent, const char* name, float x) {
        auto& button = Widgets::MakeButton(parent, name, name);
        button.GetComponent<CanvasRect>()->Pin({0.5f, 0.5f}, {x, 0}, {100, 100});
        button.OnClick.Add([&, name] { clicked += name; });
        return &button;
    };
    auto& maps = CreateCanvas("Maps", 1).gameObject;
    add(menu, "P", 0)->OnClick.Add([&] { maps.SetActive(true); });
    add(maps, "M", 0);
    add(menu, "D", 300);
    add(menu, "E", 400);
    const Vector2 here = *FindTapPoint("M"), d = *FindTapPoint("D") + Vector2(45, 0),
                  e = *FindTapPoint("E") - Vector2(45, 0);
    const auto click = [&](Vector2 place, double pause) {
        Input().MoveMouseTo(place);
        Input().Press(Key::MouseLeft);
        world.RunFrames(3);
        Input().Release(Key::MouseLeft);
        world.RunRealSeconds(pause);
    };
    const auto clicks = [&](std::initializer_list<Vector2> places) {
        clicked.clear();
        for (const Vector2 place : places) click(place, 0.1);
        world.RunRealSeconds(0.5);
        return clicked;
    };
    maps.SetActive(false);
    EXPECT_EQ(clicks({here, here}), "P") << "a double click on P";
    maps.SetActive(false);
    EXPECT_EQ(clicks({here, here, here, here}), "PM") << "an impatient player";
    maps.SetActive(false);
    EXPECT_EQ(clicks({here, d, e, d, e, e, here, here}), "PDEDEEMM") << "different controls, also close to each other";
}

// Fires and jumps as a window opens by itself, with the pointer or a thumb where its button appears.
TEST(Controls, OfAWindowThatOpensByItselfWaitUntilThePlayerHasSeenIt) {
    TestWorld world;
    auto& hud = CreateCanvas("Hud").gameObject;
    Widgets::Panel(hud, "Look").GetRect().Stretch();
    auto& window = CreateCanvas("Window", 1).gameObject;
    auto& open = Widgets::MakeButton(hud, "Open", "Open");
    open.GetComponent<CanvasRect>()->Pin({0, 0}, {9, 9}, {50, 50});
    open.OnClick.Add([&] { window.SetActive(true); });
    Widgets::Panel(window, "Shade").GetRect().Stretch();
    int clicks = 0;
    Widgets::MakeButton(window, "Delete", "Delete").OnClick.Add([&] { ++clicks; });
    const Vector2 button = *FindTapPoint("Delete");
    Input().MoveMouseTo(button);
    world.RunFrames(1);
    Input().UseKeysAsFingers(R"({"capture": ["Look"], "keys": {"Q": ["Open"], "Enter": ["Delete"]}})");
    const int pad = Input().PlugIn("Gamepad", "Pad");
    const auto key = [](Key key, int pad = 0) {
        return [=](bool down) { down ? Input().Press(key, pad) : Input().Release(key, pad); };
    };
    const auto thumb = [=](bool down) { down ? Input().TouchDown(0, button) : Input().TouchUp(0); };
    const struct {
        const char* name;
        std::function<void(bool)> press;
    } ways[] = {{"mouse", key(Key::MouseLeft)}, {"gamepad", key(Key::PadA, pad)}, {"thumb", thumb}};
    const auto show = [&](bool on) {
        window.SetActive(on);
        world.RunRealSeconds(0.05);
    };
    const auto press = [&](const auto& way, double rest, double seconds) {
        for (const double end = Time().RealNow() + seconds; Time().RealNow() < end;) {
            way(true);
            world.RunRealSeconds(0.1);
            way(false);
            world.RunRealSeconds(rest);
        }
    };
    for (const auto& [name, way] : ways) {
        SCOPED_TRACE(name);
        for (const double rest : {0.08, 0.35}) {
            show(false);
            press(way, rest, 0.5);
            show(true);
            press(way, rest, 1.5);
            EXPECT_EQ(clicks, 0) << rest;
            press(way, rest, 1);
            EXPECT_GT(std::exchange(clicks, 0), 0) << "an impatient player";
            world.RunRealSeconds(0.5);
            press(way, 0.1, 0.1);
            EXPECT_EQ(std::exchange(clicks, 0), 1) << "now the player means it";
        }
    }
    show(false);
    show(true);
    press(key(Key::Enter), 0.1, 0.1);
    EXPECT_EQ(clicks, 0);

    show(false);
    for (const Key each : {Key::MouseLeft, Key::Q, Key::MouseLeft}) press(key(each), 0.05, 0.05);
    EXPECT_EQ(clicks, 1) << "the player has opened it himself";

    const Vector2 corner(100, 100);
    Input().MoveMouseTo(corner);
    world.RunFrames(1);
    show(false);
    press(key(Key::Q), 0.05, 0.05);
    EXPECT_EQ(Input().MousePosition(), corner);
    show(false);
    show(true);
    EXPECT_EQ(Input().MousePosition(), Input().ScreenSize() / 2) << "where such windows have no button";
}

TEST(Controls, AnswerAtOnceToAFingerThatHasJustBeenLiftedAboveThem) {
    struct LookArea : Component, HandlesPress {};
    TestWorld world;
    auto& area = Widgets::Panel(CreateCanvas("Hud").gameObject, "Area");
    area.GetRect().Stretch();
    area.gameObject.AddComponent<LookArea>();
    int kicks = 0;
    Widgets::MakeButton(area.gameObject, "Kick", "Kick").OnClick.Add([&] { ++kicks; });
    const Vector2 button = *FindTapPoint("Kick");
    Input().TouchDown(1, {9, 9});  // this finger turns the view, and ends on the button
    world.RunFrames(2);
    Input().TouchMove(1, button);
    world.RunFrames(2);
    Input().TouchUp(1);
    world.RunFrames(2);
    EXPECT_EQ(kicks, 0);
    Input().TouchDown(1, button);
    world.RunFrames(2);
    Input().TouchUp(1);
    world.RunFrames(2);
    EXPECT_EQ(kicks, 1);
}

TEST(Controls, RaiseChangesOnceAndNeverSilently) {
    TestWorld world;
    auto& canvas = CreateCanvas("Menu").gameObject;
    auto& group = canvas.AddComponent<ToggleGroup>();
    std::vector<std::string> heard;
    Toggle* toggles[2];
    for (int i = 0; i < 2; ++i) {
        const std::string name = i ? "B" : "A";
        toggles[i] = &Widgets::MakeToggle(canvas, name, name);
        toggles[i]->GetComponent<CanvasRect>()->SetAnchoredPosition({0, i * 100.0f});
        toggles[i]->SetGroup(&group);
        toggles[i]->OnValueChanged.Add([&heard, name](bool on) { heard.push_back(name + (on ? "+" : "-")); });
    }
    world.Tap("A");
    world.Tap("B");
    world.Tap("B");  // the toggle that is on can't be switched off by a tap
    EXPECT_EQ(heard, (std::vector<std::string>{"A+", "A-", "B+"}));
    toggles[0]->SetSilently(true);
    EXPECT_FALSE(toggles[1]->IsOn());
    EXPECT_EQ(heard.size(), 3u);

    auto& slider = Widgets::MakeSlider(canvas, "Volume", 0, 10);
    slider.GetComponent<CanvasRect>()->SetAnchoredPosition({0, -150});
    slider.SetWholeNumbers(true);
    std::vector<float> values;
    slider.OnValueChanged.Add([&](float value) { values.push_back(value); });
    slider.SetSilently(2);
    world.Tap("Volume");
    slider.SetValue(5);
    slider.SetValue(99);
    slider.SetValue(NAN);
    EXPECT_EQ(values, (std::vector<float>{5, 10}));
}

TEST(Controls, ASliderIsGrabbedAnywhereOnItsHandleAlsoAtItsEnds) {
    TestWorld world;
    auto& slider = Widgets::MakeSlider(CreateCanvas("Menu").gameObject, "Volume", 0, 10);
    const Vector2 middle = *FindTapPoint("Volume");
    for (const float end : {0.0f, 10.0f}) {
        slider.SetValue(end);
        Vector3 corners[4];
        slider.handle->GetWorldCorners(corners);
        const float outside = end > 0 ? corners[2].x - 2 : corners[0].x + 2;
        Input().TouchDown(1, {outside, middle.y});
        world.RunFrames(2);
        Input().TouchMove(1, middle);
        world.RunFrames(2);
        Input().TouchUp(1);
        world.RunFrames(2);
        EXPECT_NEAR(slider.Value(), 5, 0.1f) << end;
    }
}

TEST(ScrollViews, ScrollByFingerAndDoNotClickMeanwhile) {
    TestWorld world;
    auto& view = Widgets::MakeScrollView(CreateCanvas("Menu").gameObject, "List");
    view.GetComponent<CanvasRect>()->SetSizeDelta({300, 200});
    int clicks = 0;
    for (int i = 0; i < 10; ++i)
        Widgets::MakeButton(view.content->gameObject, "Row" + std::to_string(i), "Row").OnClick.Add([&] { ++clicks; });
    world.RunFrames(1);
    EXPECT_FLOAT_EQ(view.Position().y, 1);
    EXPECT_FALSE(FindTapPoint("Row9")) << "the mask hides it";
    const Vector2 start = *FindTapPoint("Row1");
    Input().TouchDown(1, start);
    for (int i = 1; i <= 20; ++i) {
        Input().TouchMove(1, start + Vector2(0, i * 10.0f));
        world.RunFrames(1);
    }
    Input().TouchUp(1);
    world.RunFrames(2);
    EXPECT_EQ(clicks, 0);
    EXPECT_LT(view.Position().y, 0.7f);
    view.SetPosition({0, 0});
    EXPECT_TRUE(FindTapPoint("Row9"));
    view.Show(*GameObject::Find("Row0")->GetComponent<CanvasRect>());
    EXPECT_FLOAT_EQ(view.Position().y, 1);
}

TEST(ScrollViews, ShowAListThatHasBecomeShorter) {
    TestWorld world;
    auto& view = Widgets::MakeScrollView(CreateCanvas("Menu").gameObject, "List");
    view.GetComponent<CanvasRect>()->SetSizeDelta({300, 200});
    std::vector<Button*> rows;
    for (int i = 0; i < 20; ++i)
        rows.push_back(&Widgets::MakeButton(view.content->gameObject, "Row" + std::to_string(i), "Row"));
    world.RunFrames(1);
    view.SetPosition({0, 0});
    for (int i = 2; i < 20; ++i) rows[size_t(i)]->gameObject.SetActive(false);
    world.RunFrames(2);
    EXPECT_TRUE(FindTapPoint("Row0"));
}

TEST(ScrollViews, StayUnderTheFingerAndGlideOnlyOnceItIsLifted) {
    TestWorld world;
    auto& view = Widgets::MakeScrollView(CreateCanvas("Menu").gameObject, "List");
    view.GetComponent<CanvasRect>()->SetSizeDelta({300, 400});
    int clicks = 0;
    for (int i = 0; i < 60; ++i)
        Widgets::MakeButton(view.content->gameObject, "Row" + std::to_string(i), "Row").OnClick.Add([&] { ++clicks; });
    world.RunFrames(1);
    const auto height = [] { return GameObject::Find("Row3")->GetTransform().Position().y; };
    const float before = height();
    const Vector2 start = *FindTapPoint("Row3");
    const auto drag = [&](int frames) {
        Input().TouchDown(1, start);
        for (int i = 1; i <= frames; ++i) {
            Input().TouchMove(1, start + Vector2(0, i * 15.0f));
            world.RunFrames(3);  // screens may show several frames between two reports of a finger
        }
    };
    drag(8);
    EXPECT_NEAR(height() - before, 120, 1);
    world.RunSeconds(0.5);
    EXPECT_NEAR(height() - before, 120, 1) << "the finger rests";
    Input().TouchUp(1);
    world.RunSeconds(0.5);
    EXPECT_NEAR(height() - before, 120, 1);

    drag(6);
    Input().TouchUp(1);
    world.RunFrames(2);
    const float lifted = height();
    world.RunFrames(4);
    EXPECT_GT(height(), lifted + 5) << "it glides";
    Input().TouchDown(1, start);
    world.RunFrames(1);
    const float held = height();
    world.RunFrames(5);
    EXPECT_EQ(height(), held);
    Input().TouchUp(1);
    world.RunFrames(1);
    EXPECT_EQ(clicks, 1) << "a tap on a gliding list counts";

    const auto tap = [&] {
        Input().TouchDown(1, start);
        world.RunFrames(6);
        Input().TouchUp(1);
        world.RunFrames(2);
    };
    const auto swipeAndTap = [&](Vector2 step) {
        world.RunSeconds(1);
        for (int i = 0; i <= 5; ++i) {
            i == 0 ? Input().TouchDown(1, start) : Input().TouchMove(1, start + step * float(i));
            world.RunFrames(1);
        }
        Input().TouchUp(1);
        world.RunFrames(10);
        tap();
    };
    swipeAndTap({0, 40});
    EXPECT_EQ(clicks, 1) << "but a finger that stops a fast one means no row";
    swipeAndTap({40, 2});
    EXPECT_EQ(clicks, 2) << "it doesn't move sideways";
    swipeAndTap({0, 40});
    tap();
    EXPECT_EQ(clicks, 3) << "the next tap counts at once";

    Input().TouchDown(1, start);
    world.RunFrames(1);
    Input().TouchMove(1, start + Vector2(0, 200));
    world.RunFrames(1);
    Input().TouchUp(1);
    world.RunFrames(2);
    view.gameObject.SetActive(false);
    world.RunSeconds(1);
    view.gameObject.SetActive(true);
    tap();
    EXPECT_EQ(clicks, 4) << "a window that opens again stands still";

    std::vector<Slider*> sliders;
    for (int i = 0; i < 60; ++i)
        sliders.push_back(&Widgets::MakeSlider(view.content->gameObject, "Volume" + std::to_string(i), 0, 1));
    world.RunFrames(1);
    view.Show(*sliders.front()->GetComponent<CanvasRect>());  // the finger begins on a row above it
    swipeAndTap({0, 40});
    for (const Slider* slider : sliders) EXPECT_EQ(slider->Value(), 0) << "nor a slider";
}

TEST(InputFields, TakeWhatTheirKindAllows) {
    TestWorld world;
    auto& canvas = CreateCanvas("Menu").gameObject;
    auto& field = Widgets::MakeInputField(canvas, "Name", "Your name");
    field.characterLimit = 4;
    std::string submitted, ended;
    field.OnSubmit.Add([&](const std::string& text) { submitted = text; });
    field.OnEndEdit.Add([&](const std::string& text) { ended = text; });
    world.Tap("Name");
    EXPECT_TRUE(Input().IsTyping());
    Input().Type("Zoë!x");
    world.RunFrames(1);
    EXPECT_EQ(field.GetText(), "Zoë!");
    Input().Press(Key::Backspace);
    world.RunFrames(1);
    Input().Press(Key::Backspace);
    world.RunFrames(1);
    EXPECT_EQ(field.GetText(), "Zo");
    Input().Press(Key::Enter);
    world.RunFrames(1);
    EXPECT_EQ(submitted, "Zo");
    EXPECT_EQ(ended, "Zo");
    EXPECT_FALSE(Input().IsTyping());
    field.kind = InputField::Kind::Number;
    field.SetText("-1.2.3x");
    EXPECT_EQ(field.GetText(), "-1.2");
}

TEST(InputFields, KeepTheKeyboardWhenADoubleClickHasOpenedThem) {
    struct Turntable : Component, HandlesPress {};  // one turns what it shows with the pointer
    TestWorld world;
    auto& editor = CreateCanvas("Editor").gameObject;
    editor.AddComponent<Turntable>();
    auto& save = Widgets::MakeButton(editor, "Save", "Save");
    save.GetComponent<CanvasRect>()->SetAnchoredPosition({300, 200});
    const Vector2 place = *FindTapPoint("Save");
    auto& question = Widgets::Panel(editor, "Question");
    question.GetRect().Stretch();
    auto& field = Widgets::MakeInputField(question.gameObject, "Name", "Its name");
    field.confirm = Widgets::MakeButton(question.gameObject, "Confirm", "Save");
    question.gameObject.SetActive(false);
    save.OnClick.Add([&] { question.gameObject.SetActive(true); });
    Input().MoveMouseTo(place);
    for (int click = 0; click < 2; ++click) {
        Input().Press(Key::MouseLeft);
        world.RunFrames(3);
        Input().Release(Key::MouseLeft);
        world.RunFrames(3);
    }
    Input().Type("Bob");
    world.RunFrames(1);
    EXPECT_EQ(field.GetText(), "Bob");
}

TEST(InputFields, ShowTheEndOfALongTextAndNothingBesideThemselves) {
    TestWorld world;
    auto& field = Widgets::MakeInputField(CreateCanvas("Menu").gameObject, "Name", "Your name");
    // Left end of the text from the left edge of the visible part, and right end from the right edge.
    const auto edges = [&] {
        const CanvasRect& view = *field.label->GetRect().transform.Parent()->GetComponent<CanvasRect>();
        const float left = view.transform
                               .InverseTransformPoint(field.label->transform.TransformPoint(
                                   Vector3(field.label->GetRect().LocalRect().x, 0, 0)))
                               .x -
                           view.LocalRect().x;
        return std::pair(left, left + field.label->PreferredSize(0).x - view.Size().x);
    };
    world.RunFrames(1);
    EXPECT_TRUE(field.label->GetComponentInParent<Mask>());
    for (const auto& [text, isLong] :
         {std::pair("Bob", false), {"Whoever wants so long a name as this one", true}, {"Eve", false}}) {
        field.SetText(text);
        world.RunFrames(1);
        const auto [left, beyond] = edges();
        EXPECT_EQ(left < -1, isLong) << text;
        EXPECT_LT(beyond, 0) << text;
        if (isLong) {
            EXPECT_GT(beyond, -20) << text;
        }
    }
}

TEST(InputFields, TakeWhatWasCopiedAsIfItWereTyped) {
    Window clipboard({.title = "", .width = 64, .height = 64, .offscreen = true});
    TestWorld world;
    auto& field = Widgets::MakeInputField(CreateCanvas("Menu").gameObject, "Name", "Your name");
    const auto paste = [&](const char* copied) {
        field.SetText("a");
        Platform().device.CopyText(copied);
        Input().Press(Key::LeftCtrl);
        Input().Press(Key::V);
        world.RunFrames(1);
        Input().Release(Key::LeftCtrl);
        Input().Release(Key::V);
        world.RunFrames(1);
        Input().Press(Key::V);  // the key without Ctrl types a letter, which arrives as text
        world.RunFrames(1);
        return field.GetText();
    };
    world.Tap("Name");
    EXPECT_EQ(paste("ZO\xC3\x8B-12\r\n"), "aZO\xC3\x8B-12") << "a line mostly comes with its end";
    EXPECT_EQ(paste("b\tc\xFF"), "ab c?");
    field.characterLimit = 3;
    EXPECT_EQ(paste("12345"), "a12");
}

TEST(InputFields, AreMendedWhereTheCursorStands) {
    TestWorld world;
    auto& canvas = CreateCanvas("Menu").gameObject;
    auto& field = Widgets::MakeInputField(canvas, "Line", "");
    field.characterLimit = 12;
    world.Tap("Line");
    const auto press = [&](std::initializer_list<Key> keys) {
        for (const Key key : keys) Input().Press(key);
        world.RunFrames(1);
        for (const Key key : keys) Input().Release(key);
        world.RunFrames(1);
    };
    const auto type = [&](const char* text) {
        Input().Type(text);
        world.RunFrames(1);
    };
    using enum Key;
    const struct {
        const char* there;
        std::vector<Key> keys;
        const char *typed, *then;
    } cases[] = {
        {"Helo all", {Home, RightArrow, RightArrow}, "l", "Hello all"},
        {"Heello", {Home, RightArrow, Delete}, "", "Hello"},
        {"ab", {LeftArrow, Backspace, Backspace, End}, "c\x1b\u202e", "bc"},
        {"abcdefghijkl", {LeftArrow}, "x", "abcdefghijkl"},
        {"abcdefghijk", {Home}, "xyz", "xabcdefghijk"},
        {"ae\u0301b", {LeftArrow, Backspace}, "", "ab"},
        {"a\U0001F468\u200D\U0001F469\u200D\U0001F467", {Backspace}, "", "a"},
        {"\U0001F1E9\U0001F1EA\U0001F1EB\U0001F1F7", {LeftArrow, Delete}, "", "\U0001F1E9\U0001F1EA"},
        {"אבג", {LeftArrow, RightArrow, Backspace}, "", "אג"},
        {"אבג", {Home, LeftArrow}, "x", "אxבג"},
    };
    for (const auto& [there, keys, typed, then] : cases) {
        field.SetText(there);
        for (const Key key : keys) press({key});
        type(typed);
        EXPECT_EQ(field.GetText(), then) << there;
    }

    field.SetText("mmmmmmmm");
    const CanvasRect& rect = field.label->GetRect();
    const float letter = LayOutText("m", field.label->Style(), 0, 1).size.x;
    Pointer finger;
    finger.position = Vector2(rect.transform.TransformPoint(Vector3(rect.LocalRect().x + letter * 3.2f, 0)));
    field.OnPointerDown(finger);
    type("|");
    EXPECT_EQ(field.GetText(), "mmm|mmmmm");
    EXPECT_NEAR(field.CursorPlace(), LayOutText("mmm|", field.label->Style(), 0, 1).size.x, 0.1f);

    field.characterLimit = 0;
    field.SetText("Whoever wants so long a name as this one");
    for (const Key end : {End, Home, End}) {
        press({end});
        const float seen = field.CursorPlace() + rect.AnchoredPosition().x;
        EXPECT_GE(seen, 0) << "the cursor stays in view";
        EXPECT_LT(seen, rect.Size().x);
    }
}

TEST(InputFields, OfAWindowTakeTheKeyboardWhenItOpensAndEnterConfirms) {
    TestWorld world;
    auto& canvas = CreateCanvas("Window").gameObject;
    canvas.SetActive(false);
    auto& field = Widgets::MakeInputField(canvas, "Name", "Your name");
    auto& save = Widgets::MakeButton(canvas, "Save", "Save");
    save.GetComponent<CanvasRect>()->SetAnchoredPosition({0, -200});
    std::string saved;
    save.OnClick.Add(save, [&] { saved += field.GetText() + ";"; });
    field.confirm = save;
    for (const char* name : {"One", "Two"}) {
        canvas.SetActive(true);
        world.RunFrames(2);
        Input().Type(name);
        Input().Press(Key::Enter);
        world.RunFrames(2);
        canvas.SetActive(false);
    }
    EXPECT_EQ(saved, "One;OneTwo;");
    EXPECT_FALSE(Input().IsTyping());

    canvas.SetActive(true);
    world.RunFrames(2);
    Input().Press(Key::Escape);
    world.RunFrames(2);
    EXPECT_FALSE(Input().IsTyping());
    world.RunFrames(1);
    EXPECT_FALSE(Input().IsDown(Key::Escape));
}

TEST(DropDowns, ChooseFromTheirList) {
    TestWorld world;
    auto& canvas = CreateCanvas("Menu").gameObject;
    auto& choice = Widgets::MakeDropDown(canvas, "Quality");
    choice.SetOptions({"Low", "High"});
    int chosen = -1;
    choice.OnValueChanged.Add([&](int index) { chosen = index; });
    world.Tap("Quality");
    world.Tap("High");
    EXPECT_EQ(chosen, 1);
    EXPECT_FALSE(choice.IsOpen());
    EXPECT_EQ(choice.label->GetText(), "High");
}

TEST(Texts, BreakLinesAndReadMarkup) {
    TestWorld world;
    TextStyle style;
    const float word = LayOutText("hello", style, 0, 1).size.x;
    const float line = LayOutText("hello", style, 0, 1).size.y;
    EXPECT_NEAR(LayOutText("hello hello hello", style, word * 2.5f, 1).size.y, 2 * line, 0.01f);
    EXPECT_NEAR(LayOutText("<color=#FFBD13>he</color>l<b>l</b>o", style, 0, 1).size.x, word, 2);
    EXPECT_GT(LayOutText("a < b", style, 0, 1).size.x, LayOutText("a  b", style, 0, 1).size.x)
        << "no tag, so it is shown";

    // Markup and control characters in a player's name must not colour, enlarge or break the line that shows it.
    const std::string typed = "<size=300>x</size> <b>\n\x1b\xc2\x9b";
    TextStyle plain = style;
    plain.markup = false;
    const Vector2 shown = LayOutText(AsTyped(typed), style, 0, 1).size;
    EXPECT_EQ(shown, LayOutText("<size=300>x</size> <b> ??", plain, 0, 1).size);
    EXPECT_EQ(shown.y, line);
    const auto colored = LayOutText("<color=red>x", style, 0, 1);
    EXPECT_LT(colored.batches.at(0).vertices.at(0).color.g, 0.5f);
    LayOutText("\xff\xf0\x9f broken", style, 10, 1);
}

}  // namespace
}  // namespace engine
