#include "player/PlayerMorphHandler.h"

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "catalogue/MainKelvaryPanel.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "economy/skins/PlayerSkinManager.h"
#include "engine/data/Resources.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/player/PlayScreen.h"
#include "player/ChangeWeaponPanel.h"
#include "player/CharacterHealth.h"
#include "player/FreeCamModeButton.h"
#include "player/MainUIManager.h"
#include "player/forms/MorphUI.h"
#include "player/forms/SpecialShootButton.h"
#include "weapons/Movement.h"
#include "weapons/Weapon.h"
#include "world/FireField.h"

using namespace engine;
using namespace game;
using Ombrevo::Kestrune::WeaponType;

namespace {

constexpr MorphType monsters[] = {MorphType::Omni, MorphType::Godzilla, MorphType::TheRam, MorphType::HuggyWuggy};

class FormsScreen : public PlayScreen {
public:
    PlayerMorphHandler& handler = *PlayerMorphHandler::Instance();

    FormsScreen() { handler._morphTime = 4; }
    WeaponType Held() const { return player.EquippedWeapon()->weaponType; }
    const MorphData& FormOf(MorphType type) const { return handler.MorphData.at(size_t(type)); }
    void Become(MorphType type) {
        handler.TransformIntoType(type);
        RunRealSeconds(1.2);
    }
    int Attacks() const {
        int shown = 0;
        for (const auto& button : MorphUI::Instance()->SpecialShootButtons) shown += button->gameObject.ActiveSelf();
        return shown;
    }
    CombatActorHealth& AddEnemy(Vector3 place) {
        const auto* original =
            Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::CameraMan));
        const Pose pose{player.transform.Position() + place, {}};
        GameObject& made = Instantiate(*original, nullptr, &pose, [](GameObject& copy) {
            copy.GetComponent<CombatActorBase>()->typeOfActor = TypeOfActor::Enemies;
        });
        return *made.GetComponent<CombatActorHealth>();
    }
};

}  // namespace

TEST(Forms, ThePlayerTurnsIntoEachMonsterAndHasHisOwnWeaponsAgainWhenItIsOver) {
    FormsScreen screen;
    screen.Take(WeaponType::AssaultRifle1);
    ChangeWeaponPanel::Instance()->SetDefaultWeaponType(WeaponType::AssaultRifle1);
    CharacterHealth& health = *screen.player.characterHealth;
    const Image& tab = *FindComponent<MainKelvaryPanel>(true)->FindChapter(ChapterType::Weapons)->button;
    const Color tabColor = tab.color;
    for (const MorphType type : monsters) {
        SCOPED_TRACE(int(type));
        const MorphData& form = screen.FormOf(type);
        health.health = 50;
        screen.Become(type);
        EXPECT_EQ(screen.Held(), form.WeaponType);
        EXPECT_EQ(screen.handler._playerSkin->SelectedSkin(), form.PlayerSkinId);
        EXPECT_EQ(screen.Attacks(), int(form.SpecialWeapons.size()));
        EXPECT_GE(screen.Attacks(), 1);
        EXPECT_EQ(health.health, type == MorphType::Godzilla ? 100 : 50);
        // While a monster holds the gravity gun, it has no special attacks.
        screen.Take(WeaponType::GravyGun);
        EXPECT_EQ(screen.Attacks(), 0);
        screen.Take(form.WeaponType);
        EXPECT_GE(screen.Attacks(), 1);
        screen.RunRealSeconds(3);
        EXPECT_FALSE(screen.handler.IsMorphed());
        EXPECT_EQ(screen.Held(), WeaponType::AssaultRifle1);
        EXPECT_EQ(screen.handler._playerSkin->SelectedSkin(), 0);
        EXPECT_EQ(screen.Attacks(), 0);
        EXPECT_EQ(health.health, 50);
        EXPECT_EQ(health.maxHealth, 100);
        EXPECT_EQ(tab.color, tabColor) << "white letters would be lost on white";
        EXPECT_FLOAT_EQ(screen.player.transform.LocalScale().x, 1);
    }
}

TEST(Forms, GodzillaWalksAsFastIfThePlayerWasRunningWithThePowerOfHisSkin) {
    FormsScreen screen;
    screen.Become(MorphType::Godzilla);
    const float usual = screen.movement.speedWalking;
    screen.handler.TransformToDefault();
    screen.RunRealSeconds(1.2);
    using Skins = SkinsSelectionConfig;
    const auto category = Skins::SkinCategoryTypes::Skins;
    PlayerSkinManager::ChangeSkin(category, Skins::FindByName(category, "Skater")->skinId);
    MainUIManager::Instance()->superPowerButton->OnClick();
    screen.Become(MorphType::Godzilla);
    EXPECT_EQ(screen.movement.speedWalking, usual);
}

TEST(Forms, KeepTheirLooksWhenThePlayerGetsASkin) {
    FormsScreen screen;
    using Skins = SkinsSelectionConfig;
    const auto category = Skins::SkinCategoryTypes::Skins;
    const int skater = Skins::FindByName(category, "Skater")->skinId;
    screen.Become(MorphType::Godzilla);
    PlayerSkinManager::ChangeSkin(category, skater);
    EXPECT_EQ(screen.handler._playerSkin->SelectedSkin(), screen.FormOf(MorphType::Godzilla).PlayerSkinId);
    EXPECT_FALSE(MainUIManager::Instance()->superPowerButton->gameObject.ActiveSelf());
    screen.handler.TransformToDefault();
    EXPECT_EQ(screen.handler._playerSkin->SelectedSkin(), skater);
    EXPECT_TRUE(MainUIManager::Instance()->superPowerButton->gameObject.ActiveSelf());
}

TEST(Forms, KeepTheirClawsWhenTheCatalogueOpensAgainAfterASpell) {
    FormsScreen screen;
    MainKelvaryPanel& catalogue = *FindComponent<MainKelvaryPanel>(true);
    catalogue.Show();
    catalogue.FindChapter(ChapterType::Magic)->content->GetComponentInChildren<SpellButton>(true)->OnClick();
    catalogue.Hide();
    screen.RunRealSeconds(1);
    ASSERT_EQ(screen.Held(), WeaponType::MagicStick);
    screen.Become(MorphType::TheRam);
    catalogue.Show();
    screen.RunRealSeconds(1);
    EXPECT_EQ(screen.Held(), WeaponType::TheRamHands);
}

TEST(Forms, EndWithTheWeaponThatHeHadWhereverHeIsMeanwhile) {
    FormsScreen screen;
    ChangeWeaponPanel* panel = ChangeWeaponPanel::Instance();
    screen.Take(WeaponType::SMG02);
    panel->SetDefaultWeaponType(WeaponType::Handgun);
    // The form ends while the player holds the gravity gun. He gets back the weapon that he had before, and the gun
    // button its gun.
    screen.Become(MorphType::TheRam);
    screen.Take(WeaponType::GravyGun);
    screen.handler.TransformToDefault();
    screen.RunRealSeconds(1.2);
    EXPECT_EQ(screen.Held(), WeaponType::SMG02);
    EXPECT_EQ(panel->DefaultType(), WeaponType::Handgun);

    // In a vehicle the player's body is switched off.
    screen.Become(MorphType::HuggyWuggy);
    screen.player.gameObject.SetActive(false);
    screen.RunRealSeconds(4);
    EXPECT_FALSE(screen.handler.IsMorphed());
    screen.player.gameObject.SetActive(true);
    screen.RunRealSeconds(1.2);
    EXPECT_EQ(screen.Held(), WeaponType::Handgun);

    screen.Become(MorphType::Godzilla);
    screen.player.characterHealth->immortal = false;
    screen.player.characterHealth->TakeDamage(1000);
    EXPECT_FALSE(screen.handler.IsMorphed());
    screen.Tap("RespawnButton");
    screen.RunRealSeconds(1.5);
    EXPECT_EQ(screen.Held(), WeaponType::GravyGun);
    EXPECT_EQ(panel->DefaultType(), panel->defaultWeaponForStart);
    EXPECT_EQ(screen.player.characterHealth->maxHealth, 100);
}

TEST(Forms, HandsStrikeAllBeforeThePlayerAndHalfKillOrKnockOver) {
    FormsScreen screen;
    screen.handler._morphTime = 60;
    auto &front = screen.AddEnemy({0.3f, 0, 2}), &behind = screen.AddEnemy({0, 0, -2});
    screen.Become(MorphType::HuggyWuggy);
    const float full = front.maxHP;
    const auto strike = [&] {
        screen.HoldFire(true);
        screen.RunRealSeconds(0.5);
        screen.HoldFire(false);
        screen.RunRealSeconds(0.6);
    };
    strike();
    EXPECT_EQ(front.currentHp, full / 2);
    EXPECT_FALSE(front.actor->Ragdoll()->IsRagdolled());
    strike();
    EXPECT_TRUE(front.actor->dead);
    EXPECT_EQ(behind.currentHp, full);

    auto& next = screen.AddEnemy({-0.4f, 0, 2});
    next.maxHP = 1000;
    screen.Become(MorphType::TheRam);
    strike();
    EXPECT_EQ(next.currentHp, 1000 - screen.player.EquippedWeapon()->GetComponent<Ombrevo::Kestrune::Weapon>()->damage);
    EXPECT_TRUE(next.actor->Ragdoll()->IsRagdolled());
}

TEST(Forms, SpecialAttacksActWhileTheirButtonIsHeld) {
    FormsScreen screen;
    screen.handler._morphTime = 60;
    auto &near = screen.AddEnemy({-2, 0, 0}), &far = screen.AddEnemy({0, 0, 12});
    far.maxHP = 1000;
    screen.Become(MorphType::Godzilla);
    screen.Press(1, "SpecialAttackButton1");
    screen.RunRealSeconds(0.3);
    EXPECT_TRUE(near.actor->Ragdoll()->IsRagdolled());
    screen.Lift(1);
    screen.RunRealSeconds(1);

    screen.Become(MorphType::HuggyWuggy);
    const float walking = screen.movement.speedWalking;
    screen.Press(1, "SpecialAttackButton1");
    EXPECT_GT(screen.movement.speedWalking, walking);
    screen.Lift(1);
    EXPECT_EQ(screen.movement.speedWalking, walking);

    // The ground in front of the player burns, only once in each place. Then the second attack takes him there.
    screen.Become(MorphType::TheRam);
    screen.player.Eyes()->transform.SetRotation(Quaternion::Euler(25, 0, 0));
    const Vector3 start = screen.player.transform.Position();
    screen.Press(1, "SpecialAttackButton1");
    screen.RunRealSeconds(1);
    screen.Lift(1);
    EXPECT_EQ(Physics().OverlapSphere(start, 30, Layer::Mask(Layer::FireField), Triggers::Include).size(), 1u);
    screen.Press(1, "SpecialAttackButton2");
    screen.RunRealSeconds(1);
    const Vector3 there = screen.player.transform.Position();
    EXPECT_GT(Vector3::Distance(there, start), 2);
    screen.RunRealSeconds(1);
    EXPECT_LT(Vector3::Distance(there, screen.player.transform.Position()), 0.5f);
    screen.Lift(1);

    // In the free camera there are no attacks.
    FreeCamModeButton::Instance()->OnClick();
    EXPECT_FALSE(FindComponent<SpecialShootButton>());
    FreeCamModeButton::Instance()->OnClick();
    EXPECT_TRUE(FindComponent<SpecialShootButton>());
}

TEST(Forms, StrikeInSlowMotionWhileTheirButtonIsHeld) {
    FormsScreen screen;
    screen.handler._morphTime = 60;
    for (const MorphType type : {MorphType::HuggyWuggy, MorphType::TheRam, MorphType::Godzilla}) {
        SCOPED_TRACE(int(type));
        auto& enemy = screen.AddEnemy({0.3f, 0, 2});
        enemy.maxHP = 1000;
        screen.Become(type);
        const bool screams = type == MorphType::Godzilla;
        const float before = enemy.currentHp;
        Time().SetScale(0.25f);
        if (screams)
            screen.Press(1, "SpecialAttackButton1");
        else
            screen.HoldFire(true);
        screen.RunRealSeconds(4);
        if (screams)
            screen.Lift(1);
        else
            screen.HoldFire(false);
        Time().SetScale(1);
        EXPECT_TRUE(screams || enemy.currentHp < before);
        EXPECT_TRUE(type == MorphType::HuggyWuggy || enemy.actor->Ragdoll()->IsRagdolled());
        Destroy(enemy.gameObject);
        screen.RunFrames(2);
    }
}

TEST(Forms, FireThatIsSentAtAHouseOfPlayersBurnsThere) {
    FormsScreen screen;
    GameObject& wall = screen.AddWall(screen.player.transform.Position() + Vector3(0, 2, 8), {6, 4, 1});
    wall.SetLayer(Layer::GravyGunObject);
    wall.SetTag("Buildings");
    screen.Become(MorphType::TheRam);
    screen.player.Eyes()->transform.SetRotation(Quaternion::Euler(5, 0, 0));
    screen.Press(1, "SpecialAttackButton1");
    screen.RunRealSeconds(0.5);
    screen.Lift(1);
    const auto* fire = FindComponent<FireField>();
    ASSERT_TRUE(fire);
    EXPECT_NEAR(fire->transform.Position().z, wall.GetTransform().Position().z - 0.5f, 0.1f);
}
