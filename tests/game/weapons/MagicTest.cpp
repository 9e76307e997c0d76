#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/ChooseButton.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/catalogue/BuilderScene.h"
#include "player/ChangeWeaponPanel.h"
#include "player/CharacterHealth.h"
#include "vehicles/TornadoController.h"
#include "vehicles/tornado/FireTornado.h"
#include "weapons/Bullet.h"
#include "weapons/PlayerShield.h"
#include "weapons/magic/MagicStick.h"
#include "weapons/magic/SelectSpellsPanel.h"
#include "weapons/magic/WandWeapon.h"
#include "world/Bomb.h"
#include "world/FireField.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

class MagicScene : public BuilderScene {
public:
    CombatActorBase& PutActor(Vector3 place) { return *Put(GameObjectType::CameraMan, place).combatActor; }
    SelectSpellsPanel& Panel() { return *SelectSpellsPanel::Instance(); }

    // Takes the wand of a spell and taps the spell's button.
    WandWeapon& Choose(const SpellData& spell) {
        auto& wand = dynamic_cast<WandWeapon&>(Take(spell.WeaponType));
        const auto names = Panel().GetSpellsList();
        const auto place = std::ranges::find(names, spell.Name) - names.begin();
        Panel()._selectSpellButtons.at(size_t(place))->GetComponent<Button>()->OnClick();
        return wand;
    }
    void Cast(double seconds) {
        HoldFire(true);
        RunSeconds(seconds);
        HoldFire(false);
    }
};

TEST(Wands, EverySpellCanBeSeenHeardAndFelt) {
    using Works = std::function<bool(MagicScene&, CombatActorBase&)>;
    const std::map<WandSpellType, Works> effects{
        {WandSpellType::Fiero,
         [](auto&, auto& actor) { return actor.fire.burned && actor.health->currentHp < actor.health->maxHP - 40; }},
        {WandSpellType::Flameo, [](auto&, auto&) { return FindComponents<FireField>().size() == 8; }},
        {WandSpellType::Tornados, [](auto&, auto& actor) { return actor.ControlledByTornado(); }},
        {WandSpellType::Jumpo, [](auto& scene, auto&) { return scene.player.transform.Position().y > 3; }},
        {WandSpellType::Aero, [](auto&, auto& actor) { return actor.Ragdoll()->IsRagdolled(); }},
        {WandSpellType::Defendos, [](auto& scene, auto&) { return scene.player.IsInsideShield(); }},
    };
    const auto all = [] {
        TestWorld world;
        return SpellsConfig::Load()->SpellsData;
    }();
    ASSERT_EQ(all.size(), effects.size());
    for (const SpellData& spell : all) {
        SCOPED_TRACE(spell.Name);
        MagicScene scene;
        CombatActorBase& actor = scene.PutActor({0, 0, 9});
        WandWeapon& wand = scene.Choose(spell);
        EXPECT_EQ(wand.CurrentSpell(), spell.SpellType);
        EXPECT_TRUE(spell.Icon);
        const bool held = spell.SpellType == WandSpellType::Tornados;
        scene.LookAt(actor.transform.Position() + Vector3::Up * (held ? 0.0f : 1.2f));
        scene.HoldFire(true);
        scene.RunSeconds(0.15);
        EXPECT_TRUE(wand._shootSoundSource->IsPlaying());
        if (!held) scene.HoldFire(false);
        EXPECT_TRUE(scene.RunUntil([&] { return effects.at(spell.SpellType)(scene, actor); }, 5));
        scene.HoldFire(false);
        scene.RunSeconds(0.2);
        EXPECT_FALSE(actor.ControlledByTornado());
    }
}

TEST(Wands, FireAndTornadoesAlsoAppearOnARoofThatPlayersHaveBuilt) {
    MagicScene scene;
    GameObject& roof = scene.AddWall({0, 2, 0}, {20, 4, 20});
    roof.SetLayer(Layer::GravyGunObject);
    roof.SetTag("Buildings");
    scene.player.MoveTo({0, 4.1f, 0});
    auto& wand = dynamic_cast<WandWeapon&>(scene.Take(WeaponType::FireWand));
    wand.ChangeCurrentSpell(WandSpellType::Flameo);
    scene.Cast(0.1);
    scene.RunSeconds(1);
    EXPECT_EQ(FindComponents<FireField>().size(), 8u);
    wand.ChangeCurrentSpell(WandSpellType::Tornados);
    scene.LookAt({0, 4, 5});
    scene.Cast(0.05);
    const Vector3 tornado = FindComponent<FireTornado>(true)->TornadoController->transform.Position();
    EXPECT_LT(Vector3::Distance(tornado, {0, 4, 5}), 0.5f);
}

TEST(Wands, TheFirstTornadoFollowsThePlayersView) {
    MagicScene scene;
    dynamic_cast<WandWeapon&>(scene.Take(WeaponType::FireWand)).ChangeCurrentSpell(WandSpellType::Tornados);
    scene.LookAt({0, 0, 8});
    scene.HoldFire(true);
    scene.RunSeconds(0.1);
    scene.LookAt({8, 0, 8});
    scene.RunSeconds(1);
    EXPECT_GT(FindComponent<FireTornado>()->TornadoController->transform.Position().x, 4);
}

TEST(Wands, ATornadoLiftsAnimalsThatWalkAbout) {
    MagicScene scene;
    Navigation().BuildNow();
    CombatActorBase& animal = *scene.Put(GameObjectType::ZoochosisZebra, {0, 0, 8}).combatActor;
    dynamic_cast<WandWeapon&>(scene.Take(WeaponType::FireWand)).ChangeCurrentSpell(WandSpellType::Tornados);
    animal.Activate();
    scene.LookAt(animal.transform.Position());
    scene.HoldFire(true);
    EXPECT_TRUE(scene.RunUntil([&] { return animal.transform.Position().y > 1; }, 4));
    scene.HoldFire(false);
}

TEST(Wands, ATornadoLeavesNoObstacleBehind) {
    MagicScene scene;
    dynamic_cast<WandWeapon&>(scene.Take(WeaponType::FireWand)).ChangeCurrentSpell(WandSpellType::Tornados);
    const Vector3 place{0, 0, 8};
    const auto bumps = [&] {
        return !Physics().OverlapSphere(place, 1, Layer::Mask(Layer::LightningBall), Triggers::Ignore).empty();
    };
    for (int cast = 0; cast < 2; ++cast) {
        scene.LookAt(place);
        scene.HoldFire(true);
        scene.RunSeconds(0.2);
        EXPECT_TRUE(bumps()) << "it needs a foot to glide over the ground";
        scene.HoldFire(false);
        scene.RunSeconds(0.2);
        EXPECT_FALSE(bumps());
    }
}

TEST(Wands, ATornadoRisesOnlyFromTheGround) {
    MagicScene scene;
    scene.AddWall({0, 2, 9}, {4, 4, 1});
    const auto spells = SpellsConfig::Load()->SpellsData;
    scene.Choose(*std::ranges::find(spells, WandSpellType::Tornados, &SpellData::SpellType));
    for (const Vector3 aim : {Vector3(0, 60, 60), Vector3(0, 2, 9), Vector3(0, 0, 5)}) {  // the sky, a wall, the ground
        scene.LookAt(aim);
        scene.Cast(0.3);
        EXPECT_EQ(FindComponents<FireTornado>(true).size(), aim.y == 0 ? 1u : 0u) << aim.y;
    }
}

TEST(Wands, AHeldButtonCastsOnceForEachPauseOfTheWand) {
    MagicScene scene;
    WandWeapon& wand = scene.Choose(SpellsConfig::Load()->GetSpellsData(WeaponType::WindWand)[1]);
    const auto bolts = [] { return FindComponents<Bullet>().size(); };
    scene.LookAt({0, 60, 60});
    scene.HoldFire(true);
    scene.RunSeconds(0.05);
    EXPECT_EQ(bolts(), 0u) << "a bolt leaves a little after the wand has moved";
    scene.RunSeconds(wand.fireDelay * 3);
    EXPECT_EQ(bolts(), 3u);
    scene.HoldFire(false);
    scene.RunSeconds(0.2);
    wand.TryCastCurrentSpell();
    wand.TryCastCurrentSpell();
    scene.RunSeconds(0.2);
    EXPECT_LE(bolts(), 4u);
}

TEST(Wands, AeroThrowsMonstersRightBeforeThePlayerAwayFromHim) {
    for (const float ahead : {0.7f, 0.9f, 1.2f}) {
        MagicScene scene;
        SetUpCollisionLayers();
        scene.Choose(SpellsConfig::Load()->GetSpellsData(WeaponType::WindWand)[1]);
        const Vector3 place{0, 0, ahead};
        const CombatActorBase& monster = *scene.Put(GameObjectType::Marla, place).combatActor;
        scene.LookAt(place + Vector3::Up * 1.4f);
        scene.Cast(0.05);
        scene.RunSeconds(2);
        EXPECT_GT(monster.BodyPosition().z, 5) << ahead;
    }
}

// These monsters strike with their fists, with a beam or with things that they throw.
TEST(Wands, NoMonsterHurtsThePlayerInTheShield) {
    for (const GameObjectType type : {GameObjectType::Banana, GameObjectType::Marla, GameObjectType::Bubba}) {
        SCOPED_TRACE(NameOf(type));
        MagicScene scene;
        Navigation().BuildNow();
        scene.Choose(SpellsConfig::Load()->GetSpellsData(WeaponType::WindWand)[2]);
        const CombatActorBase& monster = *scene.Put(type, {0, 0, 9}).combatActor;
        const float full = scene.player.HitPoints();
        const Vector3 place = scene.player.transform.Position();
        scene.Cast(0.1);
        scene.RunSeconds(4.5);
        EXPECT_LT(Vector3::Distance(monster.transform.Position(), place), 7) << "it comes as close as it can";
        EXPECT_LT(Vector3::Distance(scene.player.transform.Position(), place), 0.1f) << "it doesn't push him out";
        EXPECT_EQ(scene.player.HitPoints(), full);
        EXPECT_TRUE(scene.RunUntil([&] { return scene.player.HitPoints() < full; }, 5)) << "the shield is gone";
    }
}

TEST(Wands, TheShieldStopsShotsAndBlastsAndLetsThePlayersOwnOut) {
    MagicScene scene;
    const auto spells = SpellsConfig::Load()->GetSpellsData(WeaponType::WindWand);
    CombatActorBase& actor = scene.PutActor({0, 0, 9});
    scene.Choose(spells[2]);
    const Vector3 place = scene.player.transform.Position();
    scene.Cast(0.1);
    scene.RunSeconds(0.3);
    const PlayerShield& shield = *FindComponent<PlayerShield>();
    EXPECT_TRUE(shield.looks->GetComponentInChildren<Renderer>());

    const auto& health = *scene.player.characterHealth;
    const float full = scene.player.HitPoints();
    const Vector3 from = place + Vector3(6, 1, 0);
    GameObject& shot = Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/Bullet"), from,
                                   Quaternion::LookRotation(Vector3::Left));
    shot.SetLayerInTree(Layer::EnemyShots);
    shot.SetActive(true);
    const Ref<GameObject> flying(shot);
    EXPECT_TRUE(scene.RunUntil([&] { return !flying; }, 1));
    Hit blast;
    Shockwave wave;
    blast.amount = 50;
    blast.blast = &wave;
    scene.player.TakeHit(blast);
    EXPECT_EQ(scene.player.HitPoints(), full) << health.Name();

    scene.Choose(spells[1]);
    scene.LookAt(actor.transform.Position() + Vector3::Up);
    scene.Cast(0.1);
    EXPECT_TRUE(scene.RunUntil([&] { return actor.Ragdoll()->IsRagdolled(); }, 1));

    scene.player.SetPosition(place + Vector3(0, 0, -8));
    EXPECT_FALSE(scene.player.IsInsideShield()) << "it stays where it was cast";
    scene.RunSeconds(5);
    EXPECT_FALSE(FindComponent<PlayerShield>());
}

TEST(Wands, TheShieldLetsOutTheShotsOfOtherTools) {
    for (const WeaponType type : {WeaponType::IronHands, WeaponType::PistolHand}) {
        MagicScene scene;
        CombatActorBase& actor = scene.PutActor({0, 0, 9});
        scene.Choose(SpellsConfig::Load()->GetSpellsData(WeaponType::WindWand)[2]);
        scene.Cast(0.1);
        auto& tool = scene.Take(type);
        scene.LookAt(actor.transform.Position() + Vector3::Up);
        tool.Fire();
        EXPECT_TRUE(scene.RunUntil([&] { return actor.Ragdoll()->IsRagdolled(); }, 2)) << NameOf(type);
        EXPECT_TRUE(FindComponent<PlayerShield>());
    }
}

TEST(Wands, TheShieldLeavesFurnitureWhereItStands) {
    MagicScene scene;
    const Vector3 place = scene.player.transform.Position() + Vector3(0, 0, 2);
    const InteractableGravyObject& table = scene.Put(GameObjectType::Table, place.WithY(0));
    const Vector3 stood = table.transform.Position();
    scene.Choose(SpellsConfig::Load()->GetSpellsData(WeaponType::WindWand)[2]);
    scene.Cast(0.1);
    scene.RunSeconds(1);
    const Ref<Collider> shield = FindComponent<PlayerShield>()->Collider, top(table.GetComponentInChildren<Collider>());
    EXPECT_LT(Vector3::Distance(table.transform.Position(), stood), 0.1f);
    EXPECT_TRUE(Physics().IsCollisionIgnored(*shield, *top));
    scene.RunSeconds(5);
    EXPECT_FALSE(Physics().IsCollisionIgnored(*shield, *top)) << "the next one keeps it off";
}

TEST(Wands, TheShieldLetsOutRocketsAndGrenades) {
    for (const bool rocket : {true, false}) {
        MagicScene scene;
        const CombatActorBase& actor = scene.PutActor({0, 0, 12});
        scene.Choose(SpellsConfig::Load()->GetSpellsData(WeaponType::WindWand)[2]);
        scene.Cast(0.1);
        auto& launcher = scene.Take(WeaponType::RocketLauncher);
        ASSERT_TRUE(FindComponent<PlayerShield>());
        scene.LookAt(actor.transform.Position() + Vector3::Up);
        rocket ? launcher.Fire() : scene.player.Grenade();
        EXPECT_TRUE(scene.RunUntil([&] { return actor.Ragdoll()->IsRagdolled(); }, 7)) << rocket;
    }
}

TEST(Wands, TheShieldLetsOutAGuidedMissileThatHasFlownBefore) {
    MagicScene scene;
    const Vector3 place = scene.player.transform.Position() + Vector3(0, 1.5f, 2);
    GameObject& missile = Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/GuidedMissile"), place, {});
    missile.SetActive(true);
    scene.RunSeconds(0.1);
    missile.SetActive(false);
    scene.Choose(SpellsConfig::Load()->GetSpellsData(WeaponType::WindWand)[2]);
    scene.Cast(0.1);
    scene.RunSeconds(0.2);
    ASSERT_TRUE(FindComponent<PlayerShield>());
    missile.GetTransform().SetPosition(place);
    missile.SetActive(true);
    scene.RunSeconds(0.5);
    EXPECT_GT(Vector3::Distance(missile.GetTransform().Position(), place), 6);
}

TEST(SpellPanel, FollowsTheWeaponAndSelectsTheFirstSpell) {
    MagicScene scene;
    SelectSpellsPanel& panel = scene.Panel();
    EXPECT_FALSE(panel._content->ActiveSelf());
    auto& wind = dynamic_cast<WandWeapon&>(scene.Take(WeaponType::WindWand));
    EXPECT_TRUE(panel._content->ActiveSelf());
    EXPECT_EQ(wind.CurrentSpell(), WandSpellType::Jumpo);
    panel.OnClick(2);
    panel.Show(WeaponType::WindWand);
    EXPECT_EQ(wind.CurrentSpell(), WandSpellType::Defendos) << "it was shown already";
    wind.ChangeCurrentSpell(WandSpellType::Fiero);
    EXPECT_EQ(wind.CurrentSpell(), WandSpellType::Defendos) << "that is a spell of the other wand";
    scene.Take(WeaponType::GravyGun);
    EXPECT_FALSE(panel._content->ActiveSelf());
    scene.Take(WeaponType::WindWand);
    EXPECT_EQ(wind.CurrentSpell(), WandSpellType::Jumpo);
}

TEST(WeaponItems, GiveTheWeaponAButtonAndLeaveTheToolGunInHand) {
    MagicScene scene;
    AlchemyButton* wand = nullptr;
    for (AlchemyButton* item : FindComponents<AlchemyButton>(true))
        if (item->weaponType == WeaponType::FireWand) wand = item;
    ASSERT_TRUE(wand);
    const ChangeWeaponPanel& weapons = *ChangeWeaponPanel::Instance();
    scene.Take(WeaponType::ToolGun);
    wand->TakeWeapon();
    scene.RunSeconds(1);
    EXPECT_EQ(scene.player.InHand(), HandTool::ToolGun);
    EXPECT_EQ(weapons.DefaultType(), WeaponType::FireWand);
    EXPECT_FALSE(scene.Panel().IsShown());
    scene.Take(WeaponType::GravyGun);
    wand->TakeWeapon();
    scene.RunSeconds(1);
    EXPECT_EQ(scene.player.EquippedWeapon()->weaponType, WeaponType::FireWand);
    EXPECT_TRUE(scene.Panel().IsShown());
}

TEST(SpellPanel, FindsSpellsByWhatSomebodySays) {
    TestWorld world;
    const std::vector<std::string> names{"Fiero", "Flameo"};
    const struct {
        const char *text, *found;
    } cases[] = {{"now FLAMEO, please", "flameo"},
                 {" fla ", "flameo"},
                 {"fi", ""},
                 {"ier", "fiero"},
                 {"ero", ""},
                 {"", ""},
                 {"  ", ""},
                 {"flameo and fiero", "fiero"}};
    for (const auto& [text, found] : cases) EXPECT_EQ(SpellMatcher::FindFirstSpellMatch(text, names), found) << text;
    EXPECT_EQ(SpellMatcher::FindFirstSpellMatch("fiero", {}), "");
    EXPECT_EQ(SpellsConfig::Load()->GetSpellTypeByAlterName("SHIELD"), WandSpellType::Defendos);
    EXPECT_EQ(SpellsConfig::Load()->GetSpellTypeByAlterName("shie"), WandSpellType::None);
}

TEST(MagicStick, LiftsWhatIsLooseForAsLongAsTheButtonIsHeld) {
    MagicScene scene;
    auto& stick = dynamic_cast<MagicStick&>(scene.Take(WeaponType::MagicStick));
    stick.currentSpell = Spell::Telekinesis;
    InteractableGravyObject &loose = scene.Put(GameObjectType::Fridge, {0, 0, 8}),
                            &frozen = scene.Put(GameObjectType::Fridge, {4, 0, 8}),
                            &heavy = scene.Put(GameObjectType::Fridge, {-4, 0, 8}),
                            &wall = scene.Put(GameObjectType::Cube, {8, 0, 8});
    CombatActorBase& actor = scene.PutActor({0, 0, 12});
    scene.RunSeconds(1);
    frozen.fixKinematic = true;
    frozen.SetRbKinematic(true);
    heavy.blockTelekinesis = true;
    const auto height = [](const InteractableGravyObject& thing) { return thing.transform.Position().y; };
    scene.HoldFire(true);
    stick.Fire();
    stick.Fire();
    scene.RunSeconds(1.5);
    EXPECT_TRUE(stick.gravityUp);
    EXPECT_GT(height(loose), 3);
    EXPECT_LT(height(frozen), 0.5f);
    EXPECT_LT(height(heavy), 0.5f);
    EXPECT_LT(height(wall), 0.1f);
    EXPECT_GT(actor.interactableGravyObject->rootRb->Position().y, 3);
    scene.HoldFire(false);
    scene.RunSeconds(3);
    EXPECT_FALSE(stick.gravityUp);
    EXPECT_LT(height(loose), 1);
    EXPECT_LT(actor.interactableGravyObject->rootRb->Position().y, 1.5f);
    EXPECT_FALSE(loose.holded);
    EXPECT_TRUE(wall.GORigidbody->IsKinematic());

    scene.HoldFire(true);
    stick.Fire();
    scene.RunSeconds(0.5);
    scene.Take(WeaponType::GravyGun);
    EXPECT_FALSE(stick.gravityUp) << "who puts it away lets everything fall";
    EXPECT_FALSE(loose.holded);
    scene.HoldFire(false);
}

TEST(MagicStick, LetsBarrelsRainBeforeThePlayer) {
    MagicScene scene;
    auto& stick = dynamic_cast<MagicStick&>(scene.Take(WeaponType::MagicStick));
    stick.Fire();
    scene.RunSeconds(0.3);
    const auto barrels = FindComponents<Bomb>();
    EXPECT_EQ(int(barrels.size()), stick.barrelsAmount);
    const Vector3 middle = scene.player.transform.Position() + scene.player.transform.Forward() * 10;
    for (const Bomb* barrel : barrels) {
        EXPECT_GT(barrel->transform.Position().y, 10);
        EXPECT_LE((barrel->transform.Position() - middle).WithY(0).Length(), 11);
    }
    const float full = scene.player.HitPoints();
    EXPECT_TRUE(scene.RunUntil([] { return FindComponents<Bomb>().empty(); }, 8)) << "they blow up below";
    EXPECT_EQ(scene.player.HitPoints(), full);
}

}  // namespace
}  // namespace game
