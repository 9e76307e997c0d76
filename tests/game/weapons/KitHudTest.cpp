// Displays and helpers of the weapon kit.
#include <gtest/gtest.h>

#include "game/weapons/PlayerScene.h"
#include "player/AmmoCounter.h"
#include "player/Character.h"
#include "player/CharacterBase.h"
#include "weapons/CharacterKinematics.h"
#include "weapons/Weapon.h"
#include "weapons/attachments/WeaponAttachmentManager.h"
#include "weapons/hud/Crosshair.h"
#include "weapons/hud/ImageWeapon.h"
#include "weapons/hud/Texts.h"
#include "weapons/kit/Interaction.h"
#include "weapons/kit/Utilities.h"

using namespace engine;
using namespace game;
using namespace game::Ombrevo::Kestrune;

namespace {

template <class T> std::pair<T&, Text&> AddText() {
    GameObject& object = GameObject::Create("Text");
    Text& text = object.AddComponent<Text>();
    return {object.AddComponent<T>(), text};
}

class Lever : public Interactable {
public:
    int pulled = 0;
    void Interact(GameObject&) override { ++pulled; }
};

}  // namespace

TEST(KitHud, CountsRoundsUpToAThousand) {
    PlayerScene scene;
    Weapon& rifle = scene.Take(WeaponType::AssaultRifle1);
    const auto [current, left] = AddText<TextAmmunitionCurrent>();
    const auto [total, all] = AddText<TextAmmunitionTotal>();
    const auto show = [&](int rounds) {
        dynamic_cast<Magazine&>(*rifle.magazineBehaviour).ammunitionTotal = rifle.ammunitionCurrent = rounds;
        scene.RunFrames(2);
        return left.GetText() + "/" + all.GetText();
    };
    EXPECT_EQ(show(1000), "1000/1000");
    EXPECT_EQ(show(1001), "/∞");
    dynamic_cast<Magazine&>(*rifle.magazineBehaviour).ammunitionTotal = 30;
    rifle.ammunitionCurrent = 0;
    scene.RunFrames(2);
    EXPECT_EQ(left.color.g, 0);
}

TEST(KitHud, TheCrosshairOpensWithShotsAndGivesWayToADot) {
    PlayerScene scene;
    scene.Take(WeaponType::AssaultRifle1);
    GameObject& object = GameObject::Create("Crosshair");
    auto& rect = object.AddComponent<CanvasRect>();
    const auto group = [&](const char* name) {
        return Ref<CanvasGroup>(GameObject::Create(name, &object.GetTransform()).AddComponent<CanvasGroup>());
    };
    auto& crosshair = object.AddComponent<Crosshair>([&](Crosshair& made) {
        made.crosshairCanvasGroup = group("Lines");
        made.dotCanvasGroup = group("Dot");
        made.mainRectTransform = rect;
        made.spreadIncrease = Curve::Linear(0, 0, 10, 40);
    });
    scene.RunRealSeconds(2);
    EXPECT_NEAR(rect.SizeDelta().x, 50, 0.5f);
    scene.HoldFire(true);
    scene.RunUntil([&] { return scene.player.GetShotsFired() == 8; });
    scene.RunRealSeconds(0.05);
    EXPECT_GT(rect.SizeDelta().x, 65);
    scene.HoldFire(false);
    scene.player.OnTryHolster({nullptr, ActionPhase::Performed, {}, 0});
    scene.RunRealSeconds(2);
    EXPECT_NEAR(rect.transform.LocalScale().x, 0, 0.01f);
    EXPECT_NEAR(crosshair.dotCanvasGroup->alpha, 1, 0.01f);
    EXPECT_NEAR(crosshair.crosshairCanvasGroup->alpha, 0, 0.01f);
}

TEST(KitHud, OneCanUseWhatOneStandsBefore) {
    PlayerScene scene;
    GameObject& device = scene.AddWall({0, 1.5f, 4}, {1, 1, 1});
    auto& lever = device.AddComponent<Lever>();
    lever.interactionText = "Pull";
    auto& interactor = scene.player.gameObject.AddComponent<Interactor>();
    interactor.interactor = GameObject::Create("Look", &scene.player.transform).GetTransform();
    interactor.interactor->SetPose({0, 1.5f, 0}, Quaternion::Identity);
    interactor.radius = 0.2f;
    auto& prompt = GameObject::Create("Prompt").AddComponent<TextInteraction>();
    prompt.textToModify = prompt.gameObject.AddComponent<Text>();
    scene.RunFrames(3);
    interactor.TryInteract({nullptr, ActionPhase::Started, {}, 0});
    interactor.TryInteract({nullptr, ActionPhase::Performed, {}, 0});
    EXPECT_EQ(lever.pulled, 1);
    EXPECT_EQ(prompt.textToModify->GetText(), "PULL");
    interactor.interactor->SetRotation(Quaternion::Euler(0, 180, 0));
    scene.RunFrames(2);
    EXPECT_FALSE(interactor.GetInteractable());
}

TEST(AmmoCounter, FollowsTheWeaponInHandAndItsShots) {
    TestWorld world;
    auto& counter = GameObject::Create("Counter").AddComponent<AmmoCounter>();
    counter.countTmp = counter.gameObject.AddComponent<Text>();
    GameObject& body = GameObject::Create("Player");
    WeaponBase *gun = &GameObject::Create("Gun").AddComponent<WeaponBase>(),
               *second = &GameObject::Create("Second").AddComponent<WeaponBase>();
    second->maxAmmoCount = 10;
    second->currentAmmoCount = 5;
    auto& player = body.AddComponent<CharacterBase>([&](CharacterBase& made) { made.gun = gun, made.gravy = second; });
    world.RunFrames(2);
    EXPECT_EQ(counter.countTmp->GetText(), "10/5");
    second->currentMagazineCount = 1;
    world.RunSeconds(1);
    second->Shoot();
    EXPECT_EQ(counter.countTmp->GetText(), "0/5");  // with less than a magazine left, the gun does not reload by itself
    second->Reloading();
    EXPECT_EQ(second->currentMagazineCount, 5);
    player.ChouseGun();
    world.RunFrames(1);
    EXPECT_EQ(counter.countTmp->GetText(), "10/30");
}

// An arm of two bones along z, and a target for its hand.
TEST(ArmKinematics, TheHandReachesItsPlaceStretchesAfterItAndIsLeftToTheClip) {
    TestWorld world;
    const auto bone = [](const char* name, Vector3 at, Transform* parent) -> Transform& {
        Transform& made = GameObject::Create(name, parent).GetTransform();
        made.SetLocalPosition(at);
        return made;
    };
    Transform& upper = bone("Upper", {}, nullptr);
    Transform& fore = bone("Fore", {0, 0, 0.4f}, &upper);
    Transform& hand = bone("Hand", {0, 0, 0.5f}, &fore);
    Transform& target = bone("Target", {}, nullptr);
    auto& arms = upper.gameObject.AddComponent<CharacterKinematics>();
    arms.armLeftHierarchy = {upper, fore, hand};
    arms.armLeftTarget = target;
    arms.hint = bone("Elbow", {0, -5, 0}, nullptr);
    arms.weightHint = 1;
    arms.characterAnimator = upper.gameObject.AddComponent<Animator>();

    target.SetPosition({0.3f, 0.2f, 0.4f});
    arms.Compute(0, 0);
    EXPECT_EQ(hand.Position(), Vector3(0, 0, 0.9f));
    arms.Compute(1, 1);
    EXPECT_LT(Vector3::Distance(hand.Position(), target.Position()), 1e-3f);
    EXPECT_LT(fore.Position().y, 0.1f);
    target.SetPosition({5, 0, 0});
    arms.Compute(1, 1);
    EXPECT_LT(Vector3::Distance(hand.Position(), {0.9f, 0, 0}), 0.01f);

    hand.SetLocalPosition({});  // a bone without length
    arms.Compute(1, 1);
    EXPECT_TRUE(std::isfinite(hand.Position().x) && std::isfinite(upper.Rotation().x));
    arms.SetHands(*arms.hint);
    for (const auto& part : arms.armLeftHierarchy) EXPECT_FALSE(part);
    arms.Compute(1, 1);
}
