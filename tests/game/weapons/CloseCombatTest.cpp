#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "engine/data/Resources.h"
#include "game/weapons/PlayerScene.h"
#include "player/Character.h"
#include "weapons/Crowbar.h"
#include "weapons/FireStream.h"

using namespace engine;
using namespace game;
using namespace game::Ombrevo::Kestrune;

// Adds an inactive enemy at this place, measured from the player.
static CombatActorHealth& AddEnemy(PlayerScene& scene, Vector3 place) {
    const auto* original = Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::CameraMan));
    const Pose pose{scene.player.transform.Position() + place, {}};
    GameObject& made = Instantiate(*original, nullptr, &pose, [](GameObject& copy) {
        copy.GetComponent<CombatActorBase>()->typeOfActor = TypeOfActor::Enemies;
    });
    return *made.GetComponent<CombatActorHealth>();
}

TEST(Crowbar, HurtsEveryoneInFrontOnceAtTheEndOfAStroke) {
    PlayerScene scene;
    auto& front = AddEnemy(scene, {0.3f, 0, 1.5f});
    auto& behind = AddEnemy(scene, {0, 0, -1.5f});
    auto& far = AddEnemy(scene, {0, 0, 6});
    scene.Take(WeaponType::Crowbar);
    const float full = front.currentHp;
    const float damage = scene.player.EquippedWeapon()->GetComponent<CrowbarAnimationAndHit>()->damage;
    // Quick clicks strike nothing, as each one begins the stroke anew.
    for (int i = 0; i < 6; ++i) {
        scene.player.EquippedWeapon()->Fire();
        scene.RunRealSeconds(0.1);
    }
    EXPECT_EQ(front.currentHp, full);
    scene.RunRealSeconds(0.5);
    EXPECT_EQ(front.currentHp, full - damage);
    EXPECT_EQ(behind.currentHp, full);
    EXPECT_EQ(far.currentHp, full);
}

TEST(Crowbar, StrikesWithAHeldButtonInSlowMotionToo) {
    PlayerScene scene;
    auto& front = AddEnemy(scene, {0.3f, 0, 1.5f});
    scene.Take(WeaponType::Crowbar);
    const float full = front.currentHp;
    Time().SetScale(0.25f);
    scene.HoldFire(true);
    for (int i = 0; i < 100; ++i) {
        scene.player.OnTryFire(FireButtonPressedState::Press);
        scene.RunRealSeconds(0.02);
    }
    scene.HoldFire(false);
    EXPECT_LT(front.currentHp, full);
}

TEST(FireStream, BurnsTwiceARealSecondWhileTheButtonIsHeld) {
    PlayerScene scene;
    auto& front = AddEnemy(scene, {0, 0, 2});
    auto& stream = dynamic_cast<FireStream&>(scene.Take(WeaponType::GodzillaFire));
    front.maxHP = front.currentHp = 1000;
    stream.damage = 10;
    const auto flames = stream.GetComponentsInChildren<ParticleSystem>(true);
    EXPECT_TRUE(std::ranges::none_of(flames, &ParticleSystem::IsPlaying));
    Time().SetScale(0.5f);
    scene.HoldFire(true);
    scene.RunRealSeconds(1.2);
    EXPECT_TRUE(std::ranges::all_of(flames, &ParticleSystem::IsPlaying));
    scene.HoldFire(false);
    scene.RunRealSeconds(1);
    EXPECT_EQ(front.currentHp, 970);
}
