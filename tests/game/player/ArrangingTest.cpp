#include "player/AdjustableUi.h"

#include <algorithm>
#include <map>

#include "engine/data/Files.h"
#include "game/player/PlayScreen.h"
#include "player/ControlPlace.h"
#include "player/MainUIManager.h"
#include "player/UiSettings.h"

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

    // Changes that are not saved have no effect.
    screen.Drag("JumpButton", {800, 300});
    screen.Open(false);
    const Transform& jump = screen.Control("JumpButton");
    EXPECT_LT(Vector3::Distance(jump.Position(), {500, 300, 0}), 3);
    EXPECT_NEAR(jump.LocalScale().x, 1.5f, 0.01f);

    screen.Open(true);
    screen.Drag("JumpButton", {600, 3000});
    EXPECT_LT(screen.Element("JumpButton").Position().y, 720 * 0.85f) << "the top is for others";
    const Vector3 top = screen.Element("MenuButton").Position();
    screen.Tap("MenuButton");
    EXPECT_EQ(screen.Element("MenuButton").Position(), top) << "a touch only chooses the control";
    screen.editor.ApplyElementsSettings(true);
    screen.RunRealSeconds(0.5);
    screen.editor.SaveElements(false);
    screen.Open(false);
    EXPECT_LT(Vector3::Distance(jump.Position(), before), 1);
    EXPECT_NEAR(jump.LocalScale().x, 1, 0.01f);
}

TEST(ArrangingTheControls, WhatWasNotMovedStaysWhereThePlayScreenHasIt) {
    for (const DeviceKind device : {DeviceKind::Phone, DeviceKind::Computer}) {
        Arranging screen(device);
        const auto places = [&] {
            std::map<std::string, Vector3> all;
            for (const auto& control : screen.editor.controls)
                if (control->gameObject.ActiveSelf()) all[control->Name()] = control->transform.Position();
            return all;
        };
        const auto usual = places();
        EXPECT_TRUE(usual.contains("Health"));
        screen.Open(true);
        for (const auto& control : screen.editor.controls) {
            const std::string& name = control->Name();
            const Vector3 home = ControlPlace::HomeOf(*control).position;
            EXPECT_LT(Vector3::Distance(screen.Element(name.c_str()).Position(), home), 1) << name;
            EXPECT_TRUE(FindTapPoint(name)) << name << " can't be taken hold of";
        }
        screen.Drag("WeaponPanel", {400, 300});
        screen.editor.ApplyElementsSettings(true);
        screen.RunRealSeconds(0.5);
        screen.Drag("MenuButton", {400, 300});
        screen.editor.SaveElements(false);
        screen.Open(false);
        const auto expectOthersAt = [&](const auto& expected) {
            for (const auto& [name, place] : places())
                EXPECT_EQ(Vector3::Distance(place, expected.at(name)) > 1, name == "MenuButton") << name;
        };
        expectOthersAt(usual);
        // On a screen of another shape they stand where the play screen has them there.
        Input().SetScreenSize({1600, 720});
        screen.RunFrames(2);
        MainUIManager::Instance()->UpdateElements(0);
        screen.RunFrames(2);
        const auto arranged = places();
        Files::Delete(Files::Root() / "UiSettings");
        PlayScreen fresh(device);
        Input().SetScreenSize({1600, 720});
        fresh.RunFrames(2);
        for (const auto& [name, place] : arranged) {
            const Transform& control = ControlPlace::Find(*MainUIManager::Instance(), name)->transform;
            EXPECT_EQ(Vector3::Distance(place, control.Position()) > 1, name == "MenuButton") << name;
        }
    }
}

// Files of older games hold the places of all controls on one screen, also of those that the player never moved.
// "Health" is the place of a label in them, not of the health display.
TEST(ArrangingTheControls, AnOldFileMovesOnlyWhatThePlayerMoved) {
    Arranging screen;
    const Vector3 health = screen.editor.mainUi->mainPlayScreen->GetTransform().Find("Health")->Position();
    UiSettings old;
    old.defaultUIElementSets = {{"Health", {640, 40, 0}}, {"JumpButton", {1185, 275, 0}}};
    old.adjustableUIElementSets = {{"Health", {640, 40, 0}}, {"JumpButton", {500, 300, 0}}};
    ASSERT_TRUE(old.Save());
    MainUIManager::Instance()->UpdateElements(0);
    screen.RunFrames(2);
    EXPECT_EQ(screen.editor.mainUi->mainPlayScreen->GetTransform().Find("Health")->Position(), health);
    EXPECT_LT(Vector3::Distance(screen.Control("JumpButton").Position(), {500, 300, 0}), 1);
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
        MainUIManager::Instance()->UpdateElements(0);  // as when the play screen starts
        screen.RunFrames(2);
        Vector3 corners[4];
        jump.GetWorldCorners(corners);
        EXPECT_GE(corners[0].y, 0);
        EXPECT_NEAR(corners[2].x, size.x, 1);
        EXPECT_NEAR((corners[0].y + corners[2].y) / 2, size.y / 4, 2);
    }
}

// Only the settings lead back to arranging the controls.
TEST(ArrangingTheControls, NothingCanBeLaidOverTheSettings) {
    for (const char* name : {"BinocularsButton", "FreeCamButton"}) {
        Arranging screen;
        screen.Open(true);
        screen.Element(name).SetPosition(screen.Element("SettingsButton").Position());
        screen.editor.SaveElements(false);
        screen.Open(false);
        EXPECT_TRUE(FindTapPoint("SettingsButton")) << name;
    }
}

TEST(ArrangingTheControls, ThoseThatOnlyRoomsHaveKeepTheirPlaces) {
    Arranging screen;
    const UiSettings::Element quickShot{"QuickShotButton", {500, 300, 0}};
    UiSettings{{quickShot}, {{"QuickShotButton", {1065, 245, 0}}}}.Save();
    screen.Open(true);
    screen.Drag("JumpButton", {600, 300});
    screen.editor.SaveElements(false);
    screen.editor.SaveElements(false);
    const UiSettings stored = *UiSettings::Load();
    const auto kept =
        std::ranges::find(stored.adjustableUIElementSets, "QuickShotButton", &UiSettings::Element::elementName);
    ASSERT_NE(kept, stored.adjustableUIElementSets.end());
    EXPECT_EQ(kept->position, quickShot.position);
    EXPECT_TRUE(stored.IsMoved(*kept));
    EXPECT_EQ(stored.adjustableUIElementSets.size(), stored.defaultUIElementSets.size()) << "each is stored once";
}
