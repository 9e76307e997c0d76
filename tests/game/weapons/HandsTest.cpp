#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "game/catalogue/BuilderScene.h"
#include "game/world/ThingOfMap.h"
#include "player/ChangeWeaponPanel.h"
#include "player/FreeCamModeButton.h"
#include "weapons/LaserGun.h"
#include "weapons/hands/GrabHands.h"
#include "weapons/hands/IronHandProjectile.h"
#include "weapons/hands/LightningBallProjectile.h"
#include "world/Bomb.h"
#include "world/GrenadeScript.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

class HandsScene : public BuilderScene {
public:
    CombatActorBase& PutActor(Vector3 place) { return *Put(GameObjectType::CameraMan, place).combatActor; }
    template <class T> T& TakeTool(WeaponType type) { return dynamic_cast<T&>(Take(type)); }
    void Press(double seconds = 0.1) {
        HoldFire(true);
        RunSeconds(seconds);
        HoldFire(false);
        RunSeconds(0.05);
    }
    // Holds the fire button as the player does, who feels each physics step.
    void HoldAndFire(double seconds) {
        HoldFire(true);
        for (double time = 0; time < seconds; time += 0.02) {
            player.OnTryFire(FireButtonPressedState::Press);
            RunRealSeconds(0.02);
        }
        HoldFire(false);
    }
};

TEST(PowerHands, TakeThePlaceOfThePlayersHands) {
    HandsScene scene;
    for (const WeaponType type :
         {WeaponType::IronHands, WeaponType::LightningBallHands, WeaponType::PistolHand, WeaponType::GrabHands}) {
        SCOPED_TRACE(NameOf(type));
        auto& hands = scene.TakeTool<HandsOfPower>(type);
        ASSERT_TRUE(hands.playerHandsRenderer);
        EXPECT_FALSE(hands.playerHandsRenderer->ActiveSelf());
        const auto looks = hands.GetComponentsInChildren<Renderer>();
        EXPECT_TRUE(std::ranges::any_of(looks, [](Renderer* part) { return part->IsVisible(); }));
        scene.Take(WeaponType::Handgun);
        EXPECT_TRUE(hands.playerHandsRenderer->ActiveSelf());
    }
}

TEST(PowerHands, IronHandsKnockOverWhomTheyHitAndTheSkyBurstsToo) {
    HandsScene scene;
    CombatActorBase& actor = scene.PutActor({0, 0, 9});
    auto& hands = scene.TakeTool<IronManHands>(WeaponType::IronHands);
    scene.LookAt(actor.transform.Position() + Vector3::Up);
    hands.Fire();
    scene.RunSeconds(0.2);
    EXPECT_TRUE(hands.glowingFxs.front()->gameObject.ActiveSelf());
    EXPECT_TRUE(FindComponents<IronHandProjectile>().empty()) << "they charge first";
    EXPECT_TRUE(scene.RunUntil([] { return FindComponents<IronHandProjectile>().size() == 2; }, 2));
    EXPECT_TRUE(scene.RunUntil([&] { return actor.Ragdoll()->IsRagdolled(); }, 1));
    EXPECT_TRUE(scene.RunUntil([] { return FindComponents<IronHandProjectile>().empty(); }, 3));

    scene.LookAt({0, 60, 60});
    hands.Fire();
    ASSERT_TRUE(scene.RunUntil([] { return FindComponents<IronHandProjectile>().size() == 2; }, 2));
    const Ref<IronHandProjectile> shot(FindComponent<IronHandProjectile>());
    EXPECT_TRUE(scene.RunUntil([&] { return shot->explodeFX->gameObject.ActiveSelf(); }, 12));
    EXPECT_GT(shot->transform.Position().y, 60);
}

TEST(PowerHands, AHeldButtonFiresTheIronHandsAgainAndAgain) {
    for (const float speed : {1.0f, 0.25f}) {
        HandsScene scene;
        scene.TakeTool<IronManHands>(WeaponType::IronHands);
        scene.LookAt({0, 60, 60});
        Time().SetScale(speed);
        scene.HoldAndFire(speed == 1 ? 2.5 : 7);
        EXPECT_GE(FindComponents<IronHandProjectile>().size(), 4u) << speed;
    }
}

TEST(PowerHands, AHeldButtonReleasesLightningBallsInSlowMotionToo) {
    for (const float speed : {1.0f, 0.25f}) {
        HandsScene scene;
        scene.TakeTool<LightningBallHands>(WeaponType::LightningBallHands);
        scene.LookAt({0, 1.7f, 60});
        Time().SetScale(speed);
        scene.HoldAndFire(7);
        EXPECT_GE(FindComponents<LightningBallProjectile>().size(), speed == 1 ? 7u : 2u) << speed;
    }
}

TEST(PowerHands, TheLightningBallRollsRoundWallsAndStrikesTwiceASecond) {
    HandsScene scene;
    scene.AddWall({0, 2, 14}, {40, 4, 1});
    CombatActorBase& actor = scene.PutActor({1.4f, 0, 5});
    auto& hands = scene.TakeTool<LightningBallHands>(WeaponType::LightningBallHands);
    const float full = actor.health->currentHp, own = scene.player.HitPoints();
    scene.LookAt({0, 1.4f, 12});
    hands.Fire();
    ASSERT_TRUE(scene.RunUntil([] { return FindComponent<LightningBallProjectile>(); }, 1));
    const Ref<LightningBallProjectile> ball(FindComponent<LightningBallProjectile>());
    const float height = ball->transform.Position().y;
    float farthest = 0;
    ASSERT_TRUE(scene.RunUntil(
        [&] {
            if (ball) farthest = std::max(farthest, ball->transform.Position().z);
            if (ball) {
                EXPECT_NEAR(ball->transform.Position().y, height, 0.2f);
            }
            return !ball;
        },
        19));
    EXPECT_GT(farthest, 7);
    EXPECT_LT(farthest, 14);
    EXPECT_LE(actor.health->currentHp, full - 10);
    EXPECT_EQ(scene.player.HitPoints(), own);
}

TEST(PowerHands, ShootNothingThroughAWallAtWhichThePlayerStands) {
    for (const WeaponType type : {WeaponType::LightningBallHands, WeaponType::PistolHand}) {
        HandsScene scene;
        SetUpCollisionLayers();
        scene.AddWall({0, 2, 0.55f}, {20, 4, 0.2f});
        scene.Take(type).Fire();
        float farthest = -1;
        for (int i = 0; i < 60; ++i) {
            scene.RunSeconds(0.02);
            for (const Body* shot : FindComponents<Body>())
                if (shot->GetComponent<LightningBallProjectile>() || shot->GetComponent<Bomb>())
                    farthest = std::max(farthest, shot->transform.Position().z);
        }
        EXPECT_GT(farthest, -0.5f) << NameOf(type);
        EXPECT_LT(farthest, 0.5f) << NameOf(type);
    }
}

TEST(PowerHands, AFingerShootsOnceForEachPress) {
    HandsScene scene;
    CombatActorBase& actor = scene.PutActor({0, 0, 10});
    scene.TakeTool<PistolHand>(WeaponType::PistolHand);
    scene.LookAt(actor.transform.Position() + Vector3::Up);
    scene.player.OnTryFire(FireButtonPressedState::Press);
    scene.RunSeconds(0.5);
    EXPECT_EQ(FindComponents<Bomb>().size(), 1u);
    const AudioSource& thud = *FindComponent<Ombrevo::Kestrune::Legacy::GrenadeScript>()->impactSound;
    EXPECT_TRUE(thud.IsPlaying()) << "the spark has met the actor";
    const float full = actor.health->maxHP;
    EXPECT_TRUE(scene.RunUntil([&] { return actor.health->currentHp < full; }, 2));
}

TEST(GrabHands, HaulThePlayerToAWallUntilTheNextPress) {
    HandsScene scene;
    scene.AddWall({0, 5, 12}, {10, 10, 1});
    auto& hands = scene.TakeTool<GrabHands>(WeaponType::GrabHands);
    scene.LookAt({0, 7, 11.5f});
    scene.HoldFire(true);
    scene.RunSeconds(2);
    EXPECT_TRUE(*GrabHands::IsGrabbing) << "a held button does not let go";
    const Vector3 place = scene.player.transform.Position();
    EXPECT_NEAR(place.y, 5.5f, 0.4f);
    EXPECT_GT(place.z, 10);
    scene.HoldFire(false);
    scene.RunSeconds(0.5);
    EXPECT_LT(Vector3::Distance(scene.player.transform.Position(), place), 0.1f) << "he hangs there";
    scene.Press();
    EXPECT_TRUE(scene.RunUntil([] { return !*GrabHands::IsGrabbing; }, 1));
    scene.RunSeconds(2);
    EXPECT_LT(scene.player.transform.Position().y, 0.2f);

    scene.LookAt({0, 5, 11.5f});
    scene.Press();
    EXPECT_TRUE(*GrabHands::IsGrabbing);
    scene.Press();
    EXPECT_TRUE(scene.RunUntil([] { return !*GrabHands::IsGrabbing; }, 1)) << "also while they still fly out";
    scene.Press();
    scene.Take(WeaponType::Handgun);
    EXPECT_FALSE(*GrabHands::IsGrabbing);
    EXPECT_EQ(hands.hands.front().hand->Parent(), hands.hands.front().joint.Get());
}

TEST(GrabHands, LetThePlayerFallFromRest) {
    HandsScene scene;
    scene.AddWall({0, 15, 12}, {10, 30, 1});
    scene.TakeTool<GrabHands>(WeaponType::GrabHands);
    scene.LookAt({0, 18, 11.5f});
    scene.Press();
    scene.player.OnMove({1, 0});
    scene.RunSeconds(6);
    scene.player.OnMove({});
    const Vector3 place = scene.player.transform.Position();
    ASSERT_GT(place.y, 15);
    scene.Press();
    scene.RunSeconds(0.6);
    EXPECT_GT(scene.player.transform.Position().y, 8);
    EXPECT_NEAR(scene.player.transform.Position().x, place.x, 0.1f);
}

TEST(GrabHands, LetGoOfAPlayerWhoFliesWithTheFreeCamera) {
    HandsScene scene;
    scene.AddWall({0, 15, 12}, {10, 30, 1});
    scene.TakeTool<GrabHands>(WeaponType::GrabHands);
    scene.LookAt({0, 18, 11.5f});
    scene.Press();
    scene.RunSeconds(2);
    const Vector3 place = scene.player.transform.Position();
    FreeCamModeButton::Instance()->OnClick();
    scene.player.OnMove({1, 0});
    scene.RunSeconds(1);
    EXPECT_GT(Vector3::Distance(scene.player.transform.Position(), place), 2);
}

TEST(GrabHands, LetGoOfAPlayerWhoPutsThemAway) {
    HandsScene scene;
    scene.AddWall({0, 5, 12}, {10, 10, 1});
    scene.TakeTool<GrabHands>(WeaponType::GrabHands);
    scene.LookAt({0, 7, 11.5f});
    scene.Press();
    scene.RunSeconds(1);
    ASSERT_TRUE(*GrabHands::IsGrabbing);
    const ActionContext putAway{nullptr, ActionPhase::Performed, {}, 0};
    scene.player.OnTryHolster(putAway);
    scene.RunSeconds(2);
    EXPECT_FALSE(*GrabHands::IsGrabbing);
    EXPECT_LT(scene.player.transform.Position().y, 0.2f);
    scene.Press();
    EXPECT_FALSE(*GrabHands::IsGrabbing);
    scene.player.OnTryHolster(putAway);
    scene.RunSeconds(1);
    scene.Press();
    EXPECT_TRUE(*GrabHands::IsGrabbing);
}

TEST(GrabHands, HoldOnlyWhatStandsFast) {
    HandsScene scene;
    scene.TakeTool<GrabHands>(WeaponType::GrabHands);
    const auto holds = [&](InteractableGravyObject& thing) {
        scene.LookAt(thing.transform.Position() + Vector3::Up * 0.6f);
        scene.Press();
        const bool holds = *GrabHands::IsGrabbing;
        if (holds) scene.Press(1);
        return holds;
    };
    EXPECT_FALSE(holds(scene.Put(GameObjectType::WhiteCar, {0, 0, 9})));
    InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {9, 0, 9});
    EXPECT_FALSE(holds(fridge));
    fridge.Freeze(true);
    EXPECT_TRUE(holds(fridge));
    InteractableGravyObject& crate = AddThingOfMap("crate", 15, {15, 0, 9});
    EXPECT_FALSE(holds(crate));
    crate.Freeze(true);
    EXPECT_TRUE(holds(crate));
    EXPECT_TRUE(holds(scene.Put(GameObjectType::BaseWall, {-9, 0, 9})));
    scene.LookAt({0, 60, 60});
    scene.Press();
    EXPECT_FALSE(*GrabHands::IsGrabbing);
}

TEST(LaserGun, HurtsByTimeAndHasToCoolDown) {
    for (const int rate : {60, 30}) {
        HandsScene scene;
        CombatActorBase& actor = scene.PutActor({0, 0, 8});
        actor.health->currentHp = actor.health->maxHP = 10000;
        auto& gun = scene.TakeTool<LaserGun>(WeaponType::LaserGun);
        scene.LookAt(actor.transform.Position() + Vector3::Up);
        const ChangeWeaponPanel& panel = *ChangeWeaponPanel::Instance();
        ASSERT_TRUE(panel.overheat && panel.overheat->ActiveSelf());
        const auto run = [&](double seconds) {
            for (int i = 0; i < int(seconds * rate + 0.5); ++i) scene.Step(1.0 / rate);
        };
        scene.HoldFire(true);
        run(1);
        EXPECT_NEAR(10000 - actor.health->currentHp, gun.damage * 60, gun.damage * 3) << rate;
        EXPECT_TRUE(gun.laserFx->Enabled());
        EXPECT_TRUE(gun.hitFx->gameObject.ActiveSelf());
        run(5.2);
        EXPECT_FALSE(gun.laserFx->Enabled()) << "too hot";
        EXPECT_GT(panel.overheatBar->fillAmount, 0.9f);
        scene.HoldFire(false);
        run(3);
        scene.HoldFire(true);
        run(0.1);
        EXPECT_FALSE(gun.laserFx->Enabled());
        scene.HoldFire(false);
        run(3.5);
        scene.HoldFire(true);
        run(0.1);
        EXPECT_TRUE(gun.laserFx->Enabled());
        scene.HoldFire(false);
        scene.Take(WeaponType::Handgun);
        EXPECT_FALSE(panel.overheat->ActiveSelf());
    }
}

}  // namespace
}  // namespace game
