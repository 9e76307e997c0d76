#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "game/catalogue/BuilderScene.h"
#include "game/world/OpenMap.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/FreeCamModeButton.h"
#include "player/MainUIManager.h"
#include "player/MessageOnTheScreen.h"
#include "player/SlowMoButton.h"
#include "player/SlowmoToggler.h"
#include "player/SwitchUiVisibilityButton.h"
#include "weapons/JeckPackBahavior.h"
#include "world/BuildingComponent.h"
#include "world/UseButton.h"

using namespace engine;
using namespace game;

TEST(FreeCamModeButton, LetsThePlayerWatchAndGivesEverythingBack) {
    PlayerScene scene;
    FreeCamModeButton& button = *FreeCamModeButton::Instance();
    const auto hud = MainUIManager::Instance();
    const auto shown = [&] {  // names the panels for what the player does with his hands
        std::string names;
        for (const char* part : {"WeaponPanel", "Spells", "Blocks", "SprayColor"})
            if (hud->mainPlayScreen->GetTransform().Find(part)->gameObject.ActiveSelf()) names += part;
        return names;
    };
    ButtonUI& use = MakeUseButton("Piano", "note", "Play");
    use.ShowButton();
    const auto canUse = [&] { return use.gameObject.ActiveInHierarchy(); };
    const float fuel = JeckPackBahavior::Instance()->Fuel();
    button.OnClick();
    Input().Press(Key::Space);
    scene.RunRealSeconds(0.5);
    Input().Release(Key::Space);
    EXPECT_EQ(JeckPackBahavior::Instance()->Fuel(), fuel);
    EXPECT_TRUE(canUse());
    EXPECT_TRUE(scene.player.freeCamMode);
    EXPECT_TRUE(scene.player.characterHealth->immortalForever);
    EXPECT_EQ(shown(), "");
    EXPECT_FALSE(scene.player.cameraDepth->gameObject.ActiveSelf()) << "nor does he see his arms";
    ASSERT_TRUE(button.uiToogle->gameObject.ActiveSelf());
    ASSERT_TRUE(button.slowmoButton->ActiveSelf());

    button.uiToogle->OnClick();
    scene.RunRealSeconds(1);
    EXPECT_EQ(hud->canvasGroup->alpha, 0);
    EXPECT_FALSE(canUse());
    EXPECT_FALSE(FindTapPoint("MenuButton")) << "a touch of what he doesn't see would close his map";
    EXPECT_TRUE(button.slowmoButton->GetTransform().IsChildOf(hud->canvasGroup->transform)) << "it is in the picture";
    button.slowmoButton->GetComponent<SlowMoButton>()->Click();
    EXPECT_EQ(Time().Scale(), 0.1f);

    const MessageOnTheScreen& message = *MessageOnTheScreen::Instance();
    EXPECT_GT(message.back->color.a, 0.1f) << "he reads how to end it";
    button.OnClick();
    scene.RunRealSeconds(0.1);
    EXPECT_EQ(message.back->color.a, 0) << "but not once he has";
    scene.RunRealSeconds(1);
    EXPECT_FALSE(scene.player.freeCamMode);
    EXPECT_FALSE(scene.player.characterHealth->immortalForever);
    EXPECT_EQ(shown(), "WeaponPanelSpellsBlocksSprayColor");
    EXPECT_TRUE(scene.player.cameraDepth->gameObject.ActiveSelf());
    EXPECT_EQ(hud->canvasGroup->alpha, 1) << "what was hidden comes back";
    EXPECT_TRUE(canUse());
    EXPECT_TRUE(FindTapPoint("MenuButton"));
    EXPECT_FALSE(button.uiToogle->gameObject.ActiveSelf());
    EXPECT_EQ(Time().Scale(), 1);
}

TEST(FreeCamModeButton, TakesPicturesOfPeopleWithoutAButtonOnThem) {
    BuilderScene scene;
    const Vector3 place = scene.Put(GameObjectType::CameraMan, {0, 0, 6}).transform.Position();
    scene.player.transform.SetPosition(place + Vector3(0, 0, -2));
    FreeCamModeButton& button = *FreeCamModeButton::Instance();
    button.OnClick();
    for (const bool shown : {true, false, true}) {
        scene.RunRealSeconds(1);
        EXPECT_EQ(FindTapPoint("ActorBehaviorButton").has_value(), shown);
        button.uiToogle->OnClick();
    }
}

TEST(FreeCamModeButton, LeavesNothingOfTheGravityGunInTheAir) {
    BuilderScene scene;
    FreeCamModeButton& button = *FreeCamModeButton::Instance();
    const Transform& fridge = scene.Put(GameObjectType::Fridge, {0, 0, 5}).transform;
    scene.LookAt(fridge.Position() + Vector3::Up * 0.8f);
    scene.Hold(true);
    scene.RunSeconds(0.5);
    scene.LookAt({0, 5, 6});
    scene.RunSeconds(1.5);
    ASSERT_GT(fridge.Position().y, 2);
    button.OnClick();
    scene.RunSeconds(2);
    EXPECT_LT(fridge.Position().y, 0.1f);
    button.OnClick();
    scene.Hold(false);

    scene.LookAt({0, 0, 9});
    scene.Select(GameObjectType::FloorWooden);
    for (const bool builds : {true, false, true}) {
        scene.RunRealSeconds(1.5);
        EXPECT_EQ(bool(FindComponent<BuildingComponent>()), builds) << "the part that the player is about to place";
        button.OnClick();
    }
}

TEST(SlowMotion, EndsWhenThePlayerLeavesTheMap) {
    for (const bool byButton : {true, false}) {
        TestWorld world;
        OpenMap("Lonegrass");
        world.RunFrames(3);
        if (byButton) {
            FindComponent<SlowMoButton>(true)->gameObject.SetActive(true);
            FindComponent<SlowMoButton>()->Click();
        } else {
            FindComponent<SlowmoToggler>()->Slowmo(true);
        }
        world.RunRealSeconds(1);
        EXPECT_LT(Time().Scale(), 0.3f);
        GetScenes().LoadNow("MainMenu");
        world.RunFrames(2);
        EXPECT_EQ(Time().Scale(), 1) << byButton;
        EXPECT_FLOAT_EQ(Time().PhysicsStep(), 0.02f) << byButton;
    }
}

TEST(SlowMoButton, RunsOutInRealTime) {
    PlayerScene scene;
    FreeCamModeButton::Instance()->OnClick();
    auto& button = *FreeCamModeButton::Instance()->slowmoButton->GetComponent<SlowMoButton>();
    button.Click();
    scene.RunRealSeconds(15);
    button.Click();
    EXPECT_NEAR(button.timer->fillAmount, 0.5f, 0.02f) << "a second press does nothing";
    scene.RunRealSeconds(15.1);
    EXPECT_EQ(Time().Scale(), 1);
    EXPECT_FLOAT_EQ(Time().PhysicsStep(), 0.02f);
}
