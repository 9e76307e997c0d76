/*
 * Plays the super powers that come with some skins and checks whom they hurt, whom they spare and
 * how they end. The SkinPowers tests have one local player: a skin is worn, the power button is
 * clicked, and time is run until the effect can be measured. The SkinsInARoom and some SquidDoll
 * tests use a room of several players, where the result of As is held while calls are made as that
 * player, and Settle or RunSeconds lets messages reach the other devices. The last two tests put
 * the doll into a bare world, with no skin or button.
 */
#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "economy/powers/SkinSonicSuperPower.h"
#include "economy/powers/SkinSquidSuperPower.h"
#include "economy/powers/SquidDoll.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "economy/skins/PlayerSkinManager.h"
#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/data/Resources.h"
#include "engine/ui/Button.h"
#include "game/actors/ActorWorld.h"
#include "game/online/MatchRoom.h"
#include "game/vehicles/TestTrack.h"
#include "game/weapons/PlayerScene.h"
#include "online/session/SkinsSyncManager.h"
#include "online/session/bl_FirstPersonController.h"
#include "online/session/bl_GameManager.h"
#include "player/Character.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"
#include "player/ViewController.h"
#include "vehicles/CarEnterTrigger.h"

namespace game {
namespace {

using Category = SkinsSelectionConfig::SkinCategoryTypes;

// The lookup gives the id that ChangeSkin wants. Its result is used unchecked, so the name has to
// be one from the Skins list.
void Wear(const char* name) {
    PlayerSkinManager::ChangeSkin(Category::Skins, SkinsSelectionConfig::FindByName(Category::Skins, name)->skinId);
}

void UsePower() { MainUIManager::Instance()->superPowerButton->OnClick(); }

// Makes a copy of the soldier's template and moves it, leaving the template as it was. Tests that
// need the foe active set isActive themselves, after it has had a moment in the world.
CombatActorBase& PlaceFoe(Vector3 place) {
    const GameObject* made =
        Resources().Load<GameObject>(TemplatePath(ChapterType::Enemies, GameObjectType::ToiletSoldier));
    GameObject& foe = Instantiate(*made);
    foe.GetTransform().SetPosition(place);
    return *foe.GetComponent<CombatActorBase>();
}

TEST(SkinPowers, RunAndRestAndEndWithTheirPlayer) {
    PlayerScene scene;
    const GameObject& button = MainUIManager::Instance()->superPowerButton->gameObject;
    EXPECT_FALSE(button.ActiveSelf());
    Wear("Skater");
    ASSERT_TRUE(button.ActiveSelf());
    auto& power = *FindComponent<SkinSonicSuperPower>();
    const auto runs = [&] { return power.speedParticles->ActiveSelf(); };
    UsePower();
    EXPECT_TRUE(runs());
    // Half a second more than the duration, so the effect is over while the rest still lasts.
    // After a further full cooldown the power is ready whether the rest counts from the click or
    // from the end of the effect.
    scene.RunSeconds(power.duration + 0.5);
    EXPECT_FALSE(runs());
    UsePower();
    EXPECT_FALSE(runs()) << "it rests";
    scene.RunSeconds(power.cooldown);
    UsePower();
    EXPECT_TRUE(runs());
    // The power has only just started, so if it is gone a tenth of a second later, the blow ended
    // it and not its duration.
    LocalPlayer::Instance()->TakeHit({.amount = 1000});
    scene.RunSeconds(0.1);
    EXPECT_FALSE(runs());
    Wear("Player");
    EXPECT_FALSE(button.ActiveSelf());
}

TEST(SkinPowers, StrikeMonstersAndNotTheirPlayer) {
    for (const char* skin : {"Loudspeaker", "Puppet"}) {
        PlayerScene scene;
        scene.RunSeconds(0.5);
        Wear(skin);
        CombatActorBase& foe = PlaceFoe(LocalPlayer::Instance()->TargetTransform().Position() + Vector3(0, 0, 4));
        scene.RunSeconds(0.5);
        foe.isActive = true;
        // Both values are read just before the click, so that whatever happened while the scene
        // settled doesn't count.
        const float before = foe.health->currentHp, own = LocalPlayer::Instance()->HitPoints();
        UsePower();
        scene.RunSeconds(1.2);
        EXPECT_LT(foe.health->currentHp, before) << skin;
        // The foe is awake and may hit back, so a loss of up to 40 is allowed. From 100 hit
        // points, 60 still passes and 59 fails.
        EXPECT_GE(LocalPlayer::Instance()->HitPoints(), own - 40) << "but for the blows of his foe";
    }
}

TEST(SkinPowers, ActWhereTheirDriverIs) {
    for (const char* skin : {"Loudspeaker", "Puppet"}) {
        PlayerScene scene;
        Wear(skin);
        // The car stands at z = 40 and the foe at z = 46, both at x = 40. The strike has to come
        // from near the car to reach him.
        GameObject& car = TestTrack::Spawn(GameObjectType::WhiteCar, {40, 0.1f, 40});
        scene.RunSeconds(1);
        ViewController::Instance()->ActivateCar(*car.GetComponent<Trundor::CarController>());
        CombatActorBase& foe = PlaceFoe({40, 0, 46});
        scene.RunSeconds(0.5);
        foe.isActive = true;
        const float before = foe.health->currentHp;
        UsePower();
        scene.RunSeconds(1.2);
        EXPECT_LT(foe.health->currentHp, before) << skin;
    }
}

TEST(SkinPowers, DontPushTheirPlayerThroughAWall) {
    PlayerScene scene;
    Wear("Puppet");
    const Vector3 place = scene.player.transform.Position();
    // The wall is 0.2 thick and its middle is 0.6 behind the player, so its near face is only 0.5
    // away. If the doll shoved him back he would end up in the wall or beyond it, which the
    // distance of 0.1 below rules out.
    scene.AddWall(place + Vector3(0, 2, -0.6f), {10, 4, 0.2f});
    UsePower();
    scene.RunSeconds(0.5);
    EXPECT_LT(Vector3::Distance(scene.player.transform.Position(), place), 0.1f) << "the doll comes up beside him";
}

TEST(SkinPowers, LetTheDollComeUpBesideWhatStandsThere) {
    PlayerScene scene;
    Wear("Puppet");
    const Vector3 place = scene.player.transform.Position();
    // The box rests on the ground and fills x from 1 to 2.2 and z from 2 to 3.2 as seen from the
    // player. A doll set on top of it would stand 1.2 above him, far over the 0.1 that is allowed.
    scene.AddWall(place + Vector3(1.6f, 0.6f, 2.6f), {1.2f, 1.2f, 1.2f});
    UsePower();
    scene.RunSeconds(0.5);
    EXPECT_LT(FindComponent<SquidDoll>()->transform.Position().y, place.y + 0.1f);
}

TEST(SkinPowers, SpareTheMountOfTheirPlayer) {
    PlayerScene scene;
    Wear("Loudspeaker");
    const Vector3 place = LocalPlayer::Instance()->TargetTransform().Position() + Vector3(0, 0, 4);
    GameObject& mount = TestTrack::Spawn(GameObjectType::ReindeerTralala, place);
    scene.RunSeconds(1);
    // Asserted, because an animal that nobody rides wouldn't show whether a mount is spared.
    ASSERT_TRUE(mount.GetComponentInChildren<CarEnterTrigger>(true)->TryEnterCar());
    scene.RunSeconds(0.5);
    const CombatActorHealth& health = *mount.GetComponentInChildren<CombatActorHealth>(true);
    const float before = health.currentHp;
    UsePower();
    // StrikeMonstersAndNotTheirPlayer expects a loss after 1.2 seconds, so 3 seconds leave time
    // for the power to strike. The health must stay exactly the same.
    scene.RunSeconds(3);
    EXPECT_EQ(health.currentHp, before);
}

TEST(SkinPowers, StrikeTenTimes) {
    PlayerScene scene;
    scene.RunSeconds(0.5);
    Wear("Loudspeaker");
    CombatActorBase& foe = PlaceFoe(LocalPlayer::Instance()->TargetTransform().Position() + Vector3(0, 0, 4));
    scene.RunSeconds(4);
    // Enough health to outlive the whole power, so that each strike can be counted. The loss of
    // 200 is ten strikes of 20.
    foe.health->currentHp = 1000;
    UsePower();
    scene.RunSeconds(11);
    EXPECT_EQ(foe.health->currentHp, 800);
}

class DressedRoom : public MatchRoom {
public:
    using MatchRoom::MatchRoom;
    // The numbers of everything that a player wears and holds, as the device of the player `by` shows it.
    std::string Looks(int player, int by) {
        auto as = As(by);
        const NetPlayer& body = Seen(player, by);
        // Loaders are written in the order in which they are found, then the weapon. Loaders 0:0
        // and 2:1 with weapon 5 give "0:0 2:1 5", so two texts match only if every part does.
        std::string looks;
        for (const LoadSkinPresetBase* loader : body.GetComponentsInChildren<LoadSkinPresetBase>(true))
            looks += std::to_string(int(loader->categoryType)) + ":" + std::to_string(loader->SkinNumber) + " ";
        return looks + std::to_string(body.Weapons->DefaultWeaponID);
    }
    size_t Dolls(int by) {
        auto as = As(by);
        return FindComponents<SquidDoll>().size();
    }
};

TEST(SkinsInARoom, AreThoseOfEachPlayerForAll) {
    DressedRoom room(2);
    // Player 0 takes weapon 2, crowbar 1 and the Ember gun, player 1 takes weapon 3, crowbar 2 and
    // the Lemon gun. They differ in each category, so a mix-up shows.
    for (int player : {0, 1}) {
        auto as = room.As(player);
        PlayerSkinManager::ChangeSkin(Category::Weapon, 2 + player);
        PlayerSkinManager::ChangeSkin(Category::Crowbar, 1 + player);
        PlayerSkinManager::WearItem(Category::Physgun, player ? "GravyGun_Lemon" : "GravyGun_Ember");
    }
    room.Settle();
    // The newcomer is number 2 in the loop below. He wasn't there when the skins were changed and
    // must still see them.
    room.ComeLate();
    // Without this the comparisons below would also pass if nobody's skin had changed at all.
    EXPECT_NE(room.Looks(0, 0), room.Looks(1, 0));
    for (int player : {0, 1})
        for (int by : {0, 1, 2})
            EXPECT_EQ(room.Looks(player, by), room.Looks(player, player)) << player << " as " << by;
    // Numbers of skins that don't exist change nothing.
    {
        auto as = room.As(1);
        ViewOf(room.Own(1).gameObject)->Call("RPC_SyncSkin", Target::All, Category::Skins, 1234, 0);
        ViewOf(room.Own(1).gameObject)->Call("RPC_SyncSkin", Target::All, Category::Physgun, -7, 0);
    }
    room.Settle();
    auto as = room.As(0);
    // Player 1 never chose anything in the Skins category, so 0 is what he wore before the call
    // with 1234.
    EXPECT_EQ(room.Seen(1, 0).GetComponentInChildren<SkinManagement::LoadCharacterSkin>(true)->SelectedSkin(), 0);
}

TEST(SkinsInARoom, GiveEachNewBodyItsPower) {
    DressedRoom room(2);
    auto as = room.As(0);
    Wear("Skater");
    room.Own(0).GetComponent<SkinsSyncManager>()->ReloadSkins();
    room.Settle();
    UsePower();
    TarnwickOnline::bl_GameManager::Instance()->SpawnPlayer({});  // as at the start of the next round
    room.RunSeconds(0.5);
    // The body is asked for anew, since the old one has been replaced. The speed is back at 1, so
    // the running effect isn't carried over, and the next click works at once, so neither is the
    // rest.
    EXPECT_EQ(room.Own(0).Controller->CustomSpeedMult, 1);
    UsePower();
    EXPECT_EQ(room.Own(0).Controller->CustomSpeedMult, 2);
}

TEST(SquidDoll, BurnsTheOthersAndGoesWithItsPlayer) {
    DressedRoom room(3);
    room.RunSeconds(3.5);  // waits until new players can be hurt
    {
        auto as = room.As(1);
        PlayerSkinManager::WearReward(Category::Skins, "NewYear_Puppet");
        room.Settle();
        UsePower();
    }
    room.RunSeconds(1);
    for (int by : {0, 1, 2}) EXPECT_EQ(room.Dolls(by), 1u) << by;
    // Each player's health is read on his own device. The room counts players from 0 and
    // NetPlayer::Of from 1, hence the + 1. A player without a body counts as 0, so a death is a
    // loss too.
    const auto health = [&](int player) {
        auto as = room.As(player);
        NetPlayer* body = NetPlayer::Of(player + 1);
        return body ? int(body->HitPoints()) : 0;
    };
    EXPECT_EQ(health(1), 100);
    // The two are added up because the doll needs to hurt only one of them: 100 and 95 would do.
    EXPECT_LT(health(0) + health(2), 200);
    {
        auto as = room.As(1);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(1);
    EXPECT_EQ(room.Dolls(0) + room.Dolls(2), 0u);
}

TEST(SquidDoll, BurnsFoesOfBothSidesButNobodyBehindAWallOfPlayers) {
    for (const auto& [side, hasWall] :
         {std::pair(Enemies, false), {Enemies, true}, {Vorlims, false}, {Vorlims, true}}) {
        ActorWorld world;
        if (hasWall) {
            // The wall stands at z = 3, between the doll and the foe at z = 8, and is 30 wide, so
            // there is no way to see round it. The layer and the tag make it count as something
            // built by players.
            GameObject& wall = world.AddBox({0, 3, 3}, {30, 6, 0.3f});
            wall.SetLayer(Layer::GravyGunObject);
            wall.SetTag("Buildings");
        }
        CombatActorBase& foe = world.Spawn(Person, {0, 0, 8}, side);
        foe.isActive = true;
        Instantiate(*Resources().Load<GameObject>(std::string("Network/") + SkinSquidSuperPower::DollName));
        world.RunSeconds(1);
        // One comparison serves both cases: full health is expected with the wall, and lost health
        // without it.
        EXPECT_EQ(foe.health->currentHp == foe.health->maxHP, hasWall) << int(side);
    }
}

TEST(SquidDoll, BurnsTheFoeItSeesRatherThanANearerOneBehindAWall) {
    ActorWorld world;
    GameObject& wall = world.AddBox({0, 3, 2}, {6, 6, 0.3f});
    wall.SetLayer(Layer::GravyGunObject);
    wall.SetTag("Buildings");
    // The wall spans x from -3 to 3 at z = 2. It covers the foe 4 away but not the one 8 away to
    // the side, so a doll that simply took the nearest would burn nobody.
    CombatActorBase &hidden = world.Spawn(Person, {0, 0, 4}, Enemies), &seen = world.Spawn(Person, {8, 0, 0}, Enemies);
    hidden.isActive = seen.isActive = true;
    Instantiate(*Resources().Load<GameObject>(std::string("Network/") + SkinSquidSuperPower::DollName));
    world.RunSeconds(1);
    EXPECT_EQ(hidden.health->currentHp, hidden.health->maxHP);
    EXPECT_LT(seen.health->currentHp, seen.health->maxHP);
}

}  // namespace
}  // namespace game
