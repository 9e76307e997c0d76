#include "player/AdjustableUi.h"

#include "game/player/PlayScreen.h"
#include "player/MainUIManager.h"

using namespace engine;
using namespace game;

namespace {

class Arranging : public PlayScreen {
public:
    explicit Arranging(DeviceKind device = DeviceKind::Phone) : PlayScreen(device) {}

    AdjustableUi& editor = *FindComponent<AdjustableUi>(true);
    Transform& Control(const char* name) { return *MainUIManager::Instance()->transform.FindChildByName(name); }
    Transform& Element(const char* name) { return *editor.elements->GetTransform().FindChildByName(name); }
    void Open(bool on) {
        editor.SwitchActive(on);
        RunRealSeconds(1);
    }
    void Drag(const char* name, Vector2 to) {
        Press(1, name);
        Input().TouchMove(1, to);
        RunFrames(2);
        Lift(1);
    }
};

}  // namespace

TEST(ArrangingTheControls, ADraggedAndSizedControlIsThereOnceItIsSaved) {
    Arranging screen;
    const Vector3 before = screen.Control("JumpButton").Position();
    screen.Open(true);
    EXPECT_FALSE(screen.Control("PlayScreen").gameObject.ActiveSelf());
    EXPECT_LT(Vector3::Distance(screen.Element("JumpButton").Position(), before), 1);
    screen.Drag("JumpButton", {500, 300});
    screen.editor.scaleSlider->SetValue(1.5f);
    screen.editor.SaveElements(false);

    // What is not saved changes nothing.
    screen.Drag("JumpButton", {800, 300});
    screen.Open(false);
    const Transform& jump = screen.Control("JumpButton");
    EXPECT_LT(Vector3::Distance(jump.Position(), {500, 300, 0}), 3);
    EXPECT_NEAR(jump.LocalScale().x, 1.5f, 0.01f);

    screen.Open(true);
    screen.Drag("JumpButton", {600, 3000});
    EXPECT_LT(screen.Element("JumpButton").Position().y, 720 * 0.85f) << "the top is for others";
    screen.editor.ApplyElementsSettings(true);
    screen.RunRealSeconds(0.5);
    screen.editor.SaveElements(false);
    screen.Open(false);
    EXPECT_LT(Vector3::Distance(jump.Position(), before), 1);
    EXPECT_NEAR(jump.LocalScale().x, 1, 0.01f);
}

TEST(ArrangingTheControls, TheyStandInTheSamePartOfEveryScreenAndAllOnIt) {
    Arranging screen;
    screen.Open(true);
    screen.Drag("JumpButton", {1279, 180});
    screen.editor.SaveElements(false);
    screen.Open(false);
    const CanvasRect& jump = *screen.Control("JumpButton").GetComponent<CanvasRect>();
    for (const Vector2 size : {Vector2(1280, 720), {960, 720}, {1680, 720}, {640, 360}}) {
        SCOPED_TRACE(size.x);
        Input().SetScreenSize(size);
        screen.RunFrames(2);
        MainUIManager::Instance()->UpdateElements(0);  // as the screen starts
        screen.RunFrames(2);
        Vector3 corners[4];
        jump.GetWorldCorners(corners);
        EXPECT_GE(corners[0].y, 0);
        EXPECT_NEAR(corners[2].x, size.x, 1);
        EXPECT_NEAR((corners[0].y + corners[2].y) / 2, size.y / 4, 2);
    }
}
