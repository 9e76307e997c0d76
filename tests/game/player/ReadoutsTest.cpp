#include <fstream>
#include <set>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/render/Camera.h"
#include "engine/render/Painter.h"
#include "engine/ui/CanvasBrush.h"
#include "game/player/PlayScreen.h"
#include "player/CharacterHealth.h"
#include "player/CrosshairController.h"
#include "player/DamageDirection.h"
#include "player/DeathScreenMain.h"
#include "player/GamePlayStatsTracker.h"
#include "player/HudDamageManager.h"
#include "player/MainUIManager.h"
#include "player/MessageOnTheScreen.h"
#include "player/UiSettings.h"
#include "player/UiTimer.h"
#include "player/ViewController.h"
#include "weapons/Weapon.h"
#include "weapons/WeaponType.h"
#include "world/Bomb.h"
#include "world/UseButton.h"

using namespace engine;
using namespace game;
using Ombrevo::Kestrune::WeaponType;

TEST(PlayReadouts, AMessageComesStaysAndGoesAlsoWhileTheGameStandsStill) {
    PlayScreen screen;
    auto& toast = *MessageOnTheScreen::Instance();
    const Transform& text = toast.message->transform;
    const Vector3 hidden = text.LocalPosition();
    screen.Time().SetScale(0);
    toast.ShowMesage("Not enough space here.");
    screen.RunRealSeconds(2.5);
    EXPECT_NEAR(text.LocalPosition().y, 0, 0.5f);
    EXPECT_NEAR(toast.back->color.a, 0.5f, 0.01f);
    toast.ShowMesage("Wait");  // the message begins anew
    screen.RunRealSeconds(3.5);
    EXPECT_EQ(toast.message->GetText(), "Wait");
    EXPECT_NEAR(text.LocalPosition().y, 0, 0.5f);
    screen.RunRealSeconds(2);
    EXPECT_NEAR(text.LocalPosition().y, hidden.y, 0.5f);
    EXPECT_NEAR(toast.back->color.a, 0, 0.01f);
    screen.Time().SetScale(1);
}

TEST(PlayReadouts, ACountdownShowsEverySecondAndSurvivesTheDeathOfThePlayer) {
    PlayScreen screen;
    UiTimer& timer = *MainUIManager::Instance()->uiTimer;
    int ended = 0;
    timer.SetTimer(
        12, [&] { ++ended; }, "Prison", "Wait", false);
    EXPECT_EQ(timer.timerTxt->GetText(), "00:12");
    screen.RunRealSeconds(3.5);
    EXPECT_EQ(timer.timerTxt->GetText(), "00:09");
    timer.SetTimer(
        3, [&] { ended += 10; }, "Prison", "Wait", true);
    screen.player.characterHealth->TakeDamage(1000);
    screen.RunRealSeconds(3.9);
    EXPECT_EQ(ended, 0);
    screen.RunRealSeconds(0.2);
    EXPECT_EQ(ended, 10) << "the first one was replaced";
    EXPECT_FALSE(timer.timerObject->ActiveSelf());
    timer.SetTimer(
        -1, [&] { ++ended; }, "", "", true);
    EXPECT_EQ(ended, 11);
}

TEST(PlayReadouts, TheCrosshairOpensWithShotsAndChangesWithTheWeapon) {
    PlayScreen screen;
    auto& crosshair = *CrosshairController::Instance();
    EXPECT_EQ(crosshair.Index, 1);
    screen.Take(WeaponType::Handgun);
    EXPECT_EQ(crosshair.Index, 0);
    EXPECT_EQ(crosshair._content->GetTransform().ChildCount(), 1);
    for (int i = 0; i < 3; ++i) crosshair.AddCrosshairRecoil();
    screen.RunFrames(1);
    EXPECT_NEAR(crosshair.GetRecoil(), 0.8f * (1.5f - 4.2f / 60), 0.001f);
    screen.RunRealSeconds(0.5);
    EXPECT_NEAR(crosshair.GetRecoil(), 0, 0.001f);
    // Only the last of several changes counts.
    crosshair.OnChangedWeapon_Offline(WeaponType::ToolGun);
    crosshair.OnChangedWeapon_Offline(WeaponType::AssaultRifle1);
    screen.RunFrames(2);
    EXPECT_EQ(crosshair.Index, 0);
}

// White signs and letters without a panel behind them would be lost on snow and clouds.
TEST(PlayReadouts, SightsAndTextsBelowButtonsHaveADarkRim) {
    PlayScreen screen;
    screen.Take(WeaponType::PortalGun);
    std::set<std::string> sights{"Plain", "TankCrosshair", "CraftCrosshair", "Cross"};
    for (const Image* image : FindComponents<Image>(true)) {
        if (!sights.contains(image->Name()) || !image->sprite) continue;
        const Texture& sign = *image->sprite->texture;
        for (int i = 0; i < sign.Width() * sign.Height(); ++i) {
            const Color dot = sign.GetPixel(i % sign.Width(), i / sign.Width());
            if (dot.a > 0.5f && dot.r < 0.2f) sights.erase(image->Name());
        }
    }
    EXPECT_EQ(sights, std::set<std::string>());

    ButtonUI& button = MakeUseButton("Use", "gift", "For an ad");
    EXPECT_GT(button.transform.Find("Label")->GetComponent<Text>()->outline, 0);
}

TEST(PlayReadouts, TheRedRimGrowsWithWhatIsMissingAndFades) {
    PlayScreen screen;
    auto& damage = *FindComponent<HudDamageManager>();
    damage.FadeSpeed = 25;  // the rim reaches its new strength nearly at once
    for (const auto& [health, max, red] :
         {std::tuple(90.0f, 100.0f, 0.4f), {30.0f, 100.0f, 0.7f}, {150.0f, 200.0f, 0.5f}}) {
        screen.player.characterHealth->health = health;
        screen.player.characterHealth->maxHealth = max;
        damage.OnDamage({});
        screen.RunRealSeconds(0.22);
        EXPECT_NEAR(damage.m_canvasGroup->alpha, red, 0.002f) << health;
    }
    screen.RunRealSeconds(0.15);
    damage.OnDamage({});
    screen.RunRealSeconds(0.2);
    EXPECT_NEAR(damage.m_canvasGroup->alpha, 0.5f, 0.002f) << "the second blow holds it";
    screen.RunRealSeconds(2);
    EXPECT_LT(damage.m_canvasGroup->alpha, 0.2f);
}

// In vehicles the view has a place and a direction of its own.
TEST(PlayReadouts, TheRedArcPointsToTheAttackerWhereverThePlayerLooks) {
    PlayScreen screen;
    ViewController& view = *ViewController::Instance();
    GameObject& seat = GameObject::Create("Seat");
    seat.GetTransform().SetPosition({50, 0, 0});
    GameObject& foe = seat.AddChild("Foe", {0, 0, 10});
    view.currentTarget = seat.GetTransform();
    for (const auto& [yaw, side] : {std::pair(0.0f, Vector2(0, 1)), {90, {-1, 0}}, {-90, {1, 0}}, {180, {0, -1}}}) {
        view.currentCamera = seat.AddChild("Eyes", {0, 3, -6}, Quaternion::Euler(20, yaw, 0)).AddComponent<Camera>();
        screen.player.characterHealth->SendDamageEvent(1, &foe);
        auto& arc = *FindComponent<DamageDirection>();
        Painter painter;
        CanvasBrush brush(painter);
        arc.Paint(brush);
        ASSERT_EQ(painter.Batches().size(), 1u);
        for (const PaintVertex& vertex : painter.Batches()[0].vertices)
            EXPECT_GT(Vector2::Dot(vertex.position - arc.GetRect().LocalRect().Center(), side), 100) << yaw;
    }
}

TEST(PlayReadouts, WhatABlowShakesComesToRestAlsoWhenThePlayerDiesOfIt) {
    PlayScreen screen;
    const auto* health =
        MainUIManager::Instance()->mainPlayScreen->GetTransform().Find("Health")->GetComponent<CanvasRect>();
    const Vector2 rest = health->AnchoredPosition();
    Input().SetScreenSize({1900, 720});  // the player has made the window wider
    screen.RunFrames(2);
    screen.player.characterHealth->TakeDamage(10);
    screen.RunFrames(3);
    EXPECT_NE(health->AnchoredPosition(), rest);
    screen.RunRealSeconds(1);
    EXPECT_LT(Vector2::Distance(health->AnchoredPosition(), rest), 0.01f);
    screen.player.characterHealth->TakeDamage(10);
    screen.RunFrames(3);
    screen.player.characterHealth->TakeDamage(1000);
    screen.RunFrames(2);
    screen.Tap("RespawnButton");
    screen.RunFrames(2);
    EXPECT_LT(Vector2::Distance(health->AnchoredPosition(), rest), 0.01f);
}

TEST(PlayReadouts, FiguresOfALife) {
    EXPECT_EQ(InfoStatDisplay::FormatTime(75.9f), "01:15");
    EXPECT_EQ(InfoStatDisplay::FormatTime(3725), "01:02:05");
    EXPECT_EQ(InfoStatDisplay::FormatTime(90000), "01:00:00");

    PlayScreen screen;
    GamePlayStatsTracker::Instance()->OnGameStarted();
    const auto shown = [&](const char* figure) {
        Transform* row = MainUIManager::Instance()->deathScreen->transform.FindChildByName(figure);
        return row->Find("Value")->GetComponent<Text>()->GetText();
    };
    const auto die = [&] {
        screen.player.characterHealth->immortal = false;
        screen.player.characterHealth->TakeDamage(1000);
        screen.RunFrames(2);
    };
    const GameObject* original =
        Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::CameraMan));
    const auto place = [&](float x) -> CombatActorHealth& {
        const Pose behind{screen.player.transform.Position() + Vector3(x, 0, -20), {}};
        return *Instantiate(*original, nullptr, &behind).GetComponent<CombatActorHealth>();
    };
    CombatActorHealth &victim = place(0), &ally = place(5), &victimOfAlly = place(10), &victimOfMount = place(15),
                      &victimOfBomb = place(20);
    screen.Take(WeaponType::AssaultRifle1);
    Time().SetScale(0.5f);
    screen.HoldFire(true);
    screen.RunRealSeconds(4);
    screen.HoldFire(false);
    const int shots = GamePlayStatsTracker::Instance()->CurrentInfo().BulletsShot;
    EXPECT_GT(shots, 0);
    victim.TakeHit({.amount = 100000, .by = screen.player.EquippedWeapon()});
    victimOfAlly.TakeHit({.amount = 100000, .by = ally});
    EXPECT_LE(victimOfAlly.currentHp, 0);
    ally.actor->posses = true;  // the player rides it now
    victimOfMount.TakeHit({.amount = 100000, .countsForPlayer = false, .by = ally});
    ally.actor->posses = false;
    // The player's bomb sticks to its victim.
    victimOfBomb.TakeHit({.amount = 100000, .by = victimOfBomb.gameObject.AddChild("Bomb").AddComponent<Bomb>()});
    die();
    EXPECT_EQ(shown("BulletsShot"), std::to_string(shots));
    EXPECT_EQ(shown("KilledEnemies"), "3");
    EXPECT_GE(shown("AliveTime"), "00:04") << "real time";
    screen.Tap("RespawnButton");
    screen.RunRealSeconds(1.5);
    die();
    for (const char* figure : {"KilledEnemies", "SpawnedItems", "BulletsShot"}) EXPECT_EQ(shown(figure), "0") << figure;
    EXPECT_LT(shown("AliveTime"), "00:04");
}

TEST(UiSettings, PlacesTheControlsAndADamagedFileCountsAsNone) {
    PlayScreen screen;
    MainUIManager& hud = *MainUIManager::Instance();
    Transform& fire = *hud.transform.FindChildByName("ShootButton");
    const Vector3 before = fire.Position();
    const auto file = Files::Root() / "UiSettings";
    std::ofstream(file) << "{\"adjustableUIElementSets\": [{\"elem";
    EXPECT_FALSE(UiSettings::Load());
    hud.UpdateElements(0);
    EXPECT_EQ(fire.Position(), before);

    UiSettings settings;
    settings.adjustableUIElementSets = {{"NoSuchButton", {}, {}}, {"ShootButton", {700, 300, 0}, {0.5f, 0.5f, 0.5f}}};
    ASSERT_TRUE(settings.Save());
    hud.UpdateElements(0);
    screen.RunFrames(2);
    EXPECT_LT(Vector3::Distance(fire.Position(), {700, 300, 0}), 0.1f);
    EXPECT_NEAR(fire.LocalScale().x, 0.5f, 0.001f);
    screen.Tap("ShootButton");  // the button returns to its new place
    EXPECT_LT(Vector3::Distance(fire.Position(), {700, 300, 0}), 0.1f);
}
