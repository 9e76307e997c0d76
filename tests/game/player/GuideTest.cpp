#include "player/Tutorial.h"

#include "catalogue/MainKelvaryPanel.h"
#include "core/Layers.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/ui/ScrollView.h"
#include "game/player/PlayScreen.h"
#include "game/player/PlayedMap.h"
#include "game/world/OpenMap.h"
#include "player/BinocularsButton.h"
#include "player/BinocularsUI.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/MainUIManager.h"
#include "weapons/WeaponType.h"
#include "weapons/look/CameraLook.h"

using namespace engine;
using namespace game;

namespace {

class FirstMap : public PlayedMap {
public:
    FirstMap() : PlayedMap("Flatgrass") {}
    std::string Asks() const { return Tutorial::Instance() ? Tutorial::Instance()->text->GetText() : ""; }
};

}  // namespace

TEST(Guide, LeadsThroughCataloguePlacingAndFightingOnce) {
    FirstMap map;
    const auto& look = *FindComponent<Ombrevo::Kestrune::CameraLook>();
    const std::string first = map.Asks();
    ASSERT_NE(first, "");
    // Taps on other controls don't bring the next step.
    map.Tap("ShootButton");
    map.Tap("ShootButton");
    EXPECT_EQ(map.Asks(), first);
    map.Tap("SpawnPanelButton");
    const std::string second = map.Asks();
    EXPECT_NE(second, first);
    // The page scrolls to the fighters once, and then stays where the player scrolls it.
    CanvasRect& page = *MainKelvaryPanel::Instance()->FindChapter(ChapterType::Enemies)->content;
    map.RunRealSeconds(3);
    EXPECT_GT(page.AnchoredPosition().y, 100);
    page.GetComponentInParent<ScrollView>()->SetPosition({0, 1});
    map.RunRealSeconds(1);
    EXPECT_LT(page.AnchoredPosition().y, 1);
    MainKelvaryPanel::Instance()->FindButton(GameObjectType::Fridge)->OnClick();
    map.RunFrames(2);
    EXPECT_EQ(map.Asks(), second) << "that is nobody";
    // The finger is hidden while the button that it points at is scrolled away.
    MainKelvaryPanel::Instance()->OpenChapter(ChapterType::Buildings);
    const auto& enemies = MainKelvaryPanel::Instance()->FindChapter(ChapterType::Enemies)->button;
    for (const float place : {0.0f, 1.0f}) {
        enemies->GetComponentInParent<ScrollView>()->SetPosition({0, place});
        map.RunFrames(2);
        EXPECT_EQ(Tutorial::Instance()->finger->gameObject.ActiveSelf(), place == 1);
    }
    MainKelvaryPanel::Instance()->FindButton(GameObjectType::ToiletSoldier)->OnClick();
    map.RunFrames(2);
    map.Tap("SpawnPanelCloseButton");
    map.RunFrames(2);
    EXPECT_FALSE(look.Enabled()) << "the view turns to a free place";
    map.RunRealSeconds(1);
    EXPECT_TRUE(look.Enabled());
    // A player who opens the catalogue again has to close it first.
    map.Tap("SpawnPanelButton");
    map.RunRealSeconds(1);
    const auto close = FindTapPoint("SpawnPanelCloseButton");
    ASSERT_TRUE(close);
    EXPECT_LT((Vector2(Tutorial::Instance()->finger->transform.Position()) - *close).Length(), 10);
    map.Tap("SpawnPanelCloseButton");
    map.Tap("ShootButton");
    const std::string armYourself = map.Asks();
    // Takes a weapon, as the catalogue does.
    Ombrevo::Kestrune::Character::Instance()->OnTryInventoryNext(Ombrevo::Kestrune::WeaponType::AssaultRifle1, false);
    map.RunRealSeconds(1.5);
    EXPECT_NE(map.Asks(), armYourself);
    EXPECT_TRUE(Tutorial::Instance());
    map.Tap("ShootButton");
    EXPECT_FALSE(Tutorial::Instance());
    EXPECT_EQ(Preferences().GetInt("MainTutor"), 1);
    EXPECT_FALSE(FindTapPoint("GuideSkipButton"));
}

TEST(Guide, AndCapsSayWhatThePlayerPressesOnTheDeviceThatHeUsedLast) {
    TestWorld world;
    SetUpCollisionLayers();
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    OpenMap("Flatgrass");
    const auto cap = [](const char* control) {
        return GameObject::Find(control)->GetTransform().Find("Key")->GetComponentInChildren<Text>()->GetText();
    };
    const auto expect = [&](const std::string& open, const char* menu) {
        world.RunFrames(3);
        EXPECT_EQ(Tutorial::Instance()->text->GetText(), "Open the catalogue: <color=#FFC914>" + open + "</color>");
        EXPECT_EQ(cap("SpawnPanelButton"), open);
        EXPECT_EQ(cap("MenuButton"), menu);
    };
    expect("Q", "\u21E7Home");
    const int pad = Input().PlugIn("Gamepad", "Pad");
    Input().SetControl("<Gamepad>/leftStick/x", 1, pad);
    expect("Y", "");
    Input().Press(Key::W);
    expect("Q", "\u21E7Home");
}

TEST(Guide, GoesWithThePlayScreen) {
    FirstMap map;
    const auto seen = [&] {
        map.RunRealSeconds(1);
        const bool asks = FindTapPoint("GuideSkipButton").has_value();
        const Transform& hint = *MainUIManager::Instance()->transform.FindChildByName("MapStartHint");
        EXPECT_EQ(hint.gameObject.ActiveInHierarchy(), asks);
        return asks;
    };
    EXPECT_TRUE(seen());
    map.Tap("FreeCamButton");
    EXPECT_FALSE(seen());
    map.Tap("FreeCamButton");
    EXPECT_TRUE(seen());
    CharacterHealth& health = *FindComponent<CharacterHealth>();
    health.immortal = false;
    health.TakeDamage(1000);
    EXPECT_FALSE(seen());
}

TEST(Guide, CanBeLeftWhileItTurnsTheView) {
    FirstMap map;
    for (int i = 0; i < 3; ++i) Tutorial::Instance()->AddStep();
    map.RunFrames(10);
    const auto& look = *FindComponent<Ombrevo::Kestrune::CameraLook>();
    EXPECT_FALSE(look.Enabled());
    map.Tap("GuideSkipButton");
    EXPECT_TRUE(look.Enabled());
    EXPECT_FALSE(Tutorial::Instance());
    EXPECT_EQ(Preferences().GetInt("MainTutor"), 1);
}

TEST(Binoculars, ZoomInAndTellTheDistanceForAsLongAsTheyAreHeld) {
    PlayScreen screen(DeviceKind::Phone);
    screen.AddWall(screen.player.transform.Position() + Vector3(0, 5, 30.5f), {20, 20, 1});
    Camera& eyes = *screen.player.Eyes();
    const float usual = eyes.fieldOfView;
    BinocularsUI& view = *BinocularsUI::Instance();
    GameObject& weapons = MainUIManager::Instance()->transform.FindChildByName("WeaponPanel")->gameObject;
    screen.Press(1, "BinocularsButton");
    screen.RunRealSeconds(1);
    EXPECT_LT(eyes.fieldOfView, usual / 3);
    EXPECT_EQ(view.distanceText->GetText(), "30m");
    EXPECT_FALSE(weapons.ActiveSelf());
    EXPECT_FALSE(FindTapPoint("ShootButton")) << "it would be in the picture";
    // The same finger looks round. In the sky there is no distance to show.
    const auto point = Input().FindTouch(1)->position;
    for (int i = 1; i < 60; ++i) {
        Input().TouchMove(1, point + Vector2(0, float(i) * 8));
        screen.RunFrames(1);
    }
    screen.Lift(1);
    screen.RunRealSeconds(1);
    EXPECT_NEAR(eyes.fieldOfView, usual, 0.1f);
    EXPECT_FALSE(view.content->ActiveSelf());
    EXPECT_TRUE(weapons.ActiveSelf());
    EXPECT_TRUE(FindTapPoint("ShootButton"));

    // The player's death closes the binoculars.
    screen.Press(1, "BinocularsButton");
    screen.player.characterHealth->immortal = false;
    screen.player.characterHealth->TakeDamage(1000);
    EXPECT_FALSE(view.isShown);
    EXPECT_TRUE(weapons.ActiveSelf());
}
