#include <gtest/gtest.h>

#include <set>

#include "core/Hit.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Pointer.h"
#include "game/online/MatchRoom.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_ExplosionDamage.h"
#include "online/session/bl_FirstPersonController.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_GrenadeLauncher.h"
#include "online/session/bl_GunPickUpManager.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_ObjectPooling.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/bl_RealtimeNetwork.h"
#include "online/session/bl_Recoil.h"
#include "online/session/bl_RuntimeSettingsProfile.h"
#include "online/session/bl_WeaponBob.h"
#include "online/session/hud/bl_InputInteractionIndicator.h"
#include "online/session/hud/bl_ScopeUI.h"
#include "player/CrosshairController.h"
#include "player/GamePlayStatsTracker.h"
#include "player/MainUIManager.h"
#include "player/ShootButton.h"
#include "player/UiTimer.h"

namespace game::TarnwickOnline {
namespace {

// Counts the hits of one device.
class Board : public Component, public Hittable {
public:
    int hits = 0;
    float damage = 0;

    Kind HitKind() const override { return Kind::Fragile; }
    void TakeHit(const Hit& hit) override {
        ++hits;
        damage += hit.amount;
    }
};

// Each device has a board of its own, ten metres in front of the first player.
class GunRoom : public MatchRoom {
public:
    Ref<Board> boards[2];

    GunRoom() : MatchRoom(2) {
        for (int player : {0, 1}) {
            auto as = As(player);
            GameObject& wall = GameObject::Create("Board");
            wall.GetTransform().SetPosition({0, 2, 10});
            wall.SetTag("Wood");
            wall.AddComponent<BoxCollider>().SetSize({3, 4, 0.2f});
            boards[player] = wall.AddComponent<Board>();
        }
        RunSeconds(0.5);
    }
    bl_Gun& Take(int player, int place) {
        {
            auto as = As(player);
            Own(player).ChangeWeapon(place);
        }
        RunSeconds(0.5);
        return *Own(player).Weapons->CurrentGun;
    }
    void HoldFire(int player, bool on) {
        auto as = As(player);
        Pointer finger;
        on ? ShootButton::Instance()->OnPointerDown(finger) : ShootButton::Instance()->OnPointerUp(finger);
    }
    int ShotsCounted(int player) {
        auto as = As(player);
        return GamePlayStatsTracker::Instance()->CurrentInfo().BulletsShot;
    }
    // How many pooled objects with names that begin like this are active on the player's device.
    int Count(int player, std::string_view name) {
        auto as = As(player);
        int count = 0;
        for (const auto* pooled : FindComponents<bl_PoolObjectDeactivator>()) count += pooled->Name().starts_with(name);
        return count;
    }
};

TEST(GunsOfRoom, ThatOneCanAimWithComeToTheEyeByTheirOwnButton) {
    GunRoom room;
    const auto touch = [&](const char* control, bool down, double seconds) {
        {
            auto as = room.As(0);
            const auto place = FindTapPoint(control);
            if (down && !place) return false;
            down ? Input().TouchDown(4, *place) : Input().TouchUp(4);
        }
        room.RunSeconds(seconds);
        return true;
    };
    const auto touchWithAnother = [&](const char* control, bool down) {
        {
            auto as = room.As(0);
            down ? Input().TouchDown(5, *FindTapPoint(control)) : Input().TouchUp(5);
        }
        room.RunSeconds(0.1);
    };
    for (const Ref<bl_Gun>& each : room.Own(0).Weapons->AllGuns) {
        if (!each) continue;
        bl_Gun& gun = room.Take(0, each->GunID);
        SCOPED_TRACE(gun.Info().Name);
        const bool aims = gun.WeaponType < GunType::Burst || gun.WeaponType == GunType::Launcher;
        const bool sniper = gun.WeaponType == GunType::Sniper;
        const int full = gun.BulletsLeft();
        const auto height = [&] {  // of the gun, as the player's friend sees it
            return room.Seen(0, 1).GetComponent<bl_PlayerNetwork>()->CurrenGun()->transform.Position().y;
        };
        const float atRest = height();
        ASSERT_EQ(touch("QuickShotButton", true, 1), aims);
        if (!aims) continue;
        for (const bool down : {true, false}) touchWithAnother("ShootButton", down);  // changes nothing
        EXPECT_TRUE(gun.isAiming);
        EXPECT_GT(height(), atRest + 0.05f);
        {
            auto as = room.As(0);
            EXPECT_EQ(bl_ScopeUI::Instance()->content->ActiveSelf(), sniper);
        }
        EXPECT_EQ(gun.BulletsLeft() == full, sniper) << "it fires when it is let go";
        touch("", false, 0.5);
        EXPECT_LT(gun.BulletsLeft(), full);
        EXPECT_EQ(gun.isAiming, sniper);
        EXPECT_EQ(touch("AimCloseButton", true, 0.1), sniper);
        touch("", false, 0.5);
        EXPECT_FALSE(gun.isAiming);
    }

    // The fire button shoots on while another finger touches the one for quick shots and leaves.
    room.Take(0, 1);
    touchWithAnother("ShootButton", true);
    touch("QuickShotButton", true, 0.6);
    touch("", false, 0.1);
    const auto shoots = [&] {
        auto as = room.As(0);
        return ShootButton::Instance()->IsPressed();
    };
    EXPECT_TRUE(shoots());
    touchWithAnother("", false);
    EXPECT_FALSE(shoots());

    // Players who put the rifle away while they look through its scope have their crosshair back.
    for (const int other : {1, 8}) {
        room.Take(0, 3);
        touch("QuickShotButton", true, 1);
        room.Take(0, other);
        touch("", false, 0.3);
        auto as = room.As(0);
        EXPECT_FALSE(FindTapPoint("AimCloseButton")) << other;
        EXPECT_TRUE(CrosshairController::Instance()->_content->ActiveSelf()) << other;
    }

    room.Take(0, 3);
    touch("QuickShotButton", true, 1);
    touch("", false, 0.5);
    {
        auto as = room.As(0);
        const Ray aim = bl_PlayerReferences::LocalPlayer()->Aim();
        GameObject& wall = GameObject::Create("Wall");
        wall.GetTransform().SetPose(aim.At(4.5f), Quaternion::LookRotation(aim.direction));
        wall.AddComponent<BoxCollider>();
    }
    room.RunSeconds(0.1);
    auto as = room.As(0);
    EXPECT_EQ(FindComponent<bl_SniperScope>()->DistanceText->GetText(), "04<size=10>m</size>");
    EXPECT_TRUE(ShootButton::Instance()->AimActive);
    const auto turn = [&] {
        MouseLook& look = room.Own(0).Controller->mouseLook;
        look.useSmoothing = false;
        const float before = look.VerticalAngle();
        look.Move(0, 50);
        return look.VerticalAngle() - before;
    };
    const float throughScope = turn();
    ShootButton::Instance()->transform.Parent()->gameObject.SetActive(false);
    EXPECT_FALSE(ShootButton::Instance()->AimActive) << "he sits in a vehicle, or looks through binoculars";
    room.RunSeconds(0.5);
    EXPECT_NEAR(throughScope / turn(), 18 / 66.0f, 0.02f) << "the picture moves as fast as from the hip";
}

TEST(GunsOfRoom, AScopeKeepsItsZoomWhenSettingsChangeAndGoesWithThePlayScreen) {
    GunRoom room;
    room.Take(0, 3);
    auto as = room.As(0);
    ShootButton::Instance()->StartQuickShot();
    room.RunSeconds(1);
    const auto scope = bl_ScopeUI::Instance();
    ASSERT_TRUE(scope->content->ActiveSelf());
    const Ref<Camera> eyes = bl_PlayerReferences::LocalPlayer()->playerCamera;
    const float zoomed = eyes->fieldOfView;
    bl_RuntimeSettingsProfile::Current().ApplySettings(true);
    EXPECT_EQ(eyes->fieldOfView, zoomed) << "he has changed a setting";
    ShootButton::Instance()->CancelAim();
    room.RunSeconds(0.05);
    for (const bool covered : {true, false}) {
        MainUIManager::Instance()->SetCovered(covered);
        room.RunSeconds(0.5);
    }
    EXPECT_FALSE(scope->content->ActiveSelf());
}

TEST(GunsOfRoom, AScopeZoomsOnceTheBinocularsAreDown) {
    GunRoom room;
    room.Take(0, 3);
    auto as = room.As(0);
    const Ref<Camera> eyes = bl_PlayerReferences::LocalPlayer()->playerCamera;
    Input().TouchDown(1, FindTapPoint("BinocularsButton").value());
    room.RunSeconds(1);
    const float binoculars = eyes->fieldOfView;
    Input().TouchDown(2, FindTapPoint("QuickShotButton").value());
    room.RunSeconds(1);
    EXPECT_EQ(eyes->fieldOfView, binoculars);
    Input().TouchUp(1);
    room.RunSeconds(0.5);
    EXPECT_EQ(eyes->fieldOfView, FindComponent<bl_SniperScope>()->zoomedView);
}

// Older versions of the game and stored records know the guns by these numbers.
TEST(GunsOfRoom, KeepTheirNumbersTheirNamesAndWhatTheyAre) {
    using enum GunType;
    constexpr struct {
        int id;
        std::string_view name;
        GunType type;
        HandTool tool;
    } guns[] = {{0, "Assault Rifle", Machinegun, HandTool::Firearm},
                {1, "Pistol", Pistol, HandTool::Firearm},
                {2, "Shotgun", Shotgun, HandTool::Firearm},
                {3, "Sniper Rifle", Sniper, HandTool::Firearm},
                {5, "Crowbar", Knife, HandTool::Melee},
                {7, "Rocket Launcher", Launcher, HandTool::Firearm},
                {8, "Gravity Gun", GravyGun, HandTool::GravityGun},
                {9, "Tool Gun", ToolGun, HandTool::ToolGun},
                {10, "Balloon Gun", GunType::BalloonGun, HandTool::BalloonGun},
                {11, "Water Gun", WaterHose, HandTool::WaterGun},
                {12, "Golden Rifle", Machinegun, HandTool::Firearm},
                {13, "Star Rifle", Machinegun, HandTool::Firearm},
                {14, "Carbine", Machinegun, HandTool::Firearm},
                {15, "Fire Carbine", Machinegun, HandTool::Firearm},
                {16, "Compact Gun", Machinegun, HandTool::Firearm},
                {17, "Stun Gun", GunType::Shocker, HandTool::Other},
                {18, "Flame Thrower", WaterHose, HandTool::FlameThrower},
                {19, "Portal Gun", ToolGun, HandTool::PortalGun},
                {20, "Spray Can", WaterHose, HandTool::SprayPaint},
                {21, "Missile Launcher", Grenade, HandTool::Stinger},
                {22, "Push Gun", GravyGun, HandTool::PushGun},
                {23, "Orbital Strike", Grenade, HandTool::OrbitalStrike}};
    GunRoom room;
    for (const auto& gun : guns) {
        SCOPED_TRACE(gun.name);
        const bl_GunInfo& info = bl_GameData::Instance().GetWeapon(gun.id);
        EXPECT_EQ(info.Name, gun.name);
        EXPECT_EQ(info.Type, gun.type);
        EXPECT_EQ(room.Take(0, gun.id).GunID, gun.id);
        EXPECT_EQ(room.Own(0).InHand(), gun.tool);
        EXPECT_EQ(room.Seen(0, 1).GetComponent<bl_PlayerNetwork>()->CurrenGun()->GetWeaponID(), gun.id);
    }
}

TEST(GunsOfRoom, FireEmptyAndReloadAndOnlyTheirShooterDoesHarm) {
    GunRoom room;
    for (const Ref<bl_Gun>& each : room.Own(0).Weapons->AllGuns) {
        if (!each || each->WeaponType > GunType::Burst) continue;
        bl_Gun& gun = *each;
        SCOPED_TRACE(gun.Info().Name);
        room.Take(0, gun.GunID);
        ASSERT_EQ(room.Seen(0, 1).GetComponent<bl_PlayerNetwork>()->CurrenGun()->GetWeaponID(), gun.GunID);
        const int full = gun.BulletsLeft(), reserve = gun.RemainingClips();
        ASSERT_GT(full, 1);
        room.boards[0]->hits = room.boards[1]->hits = 0;
        const int before = room.ShotsCounted(0);
        room.HoldFire(0, true);
        EXPECT_TRUE(room.RunUntil([&] { return gun.BulletsLeft() == 0; }, 20));
        EXPECT_EQ(room.ShotsCounted(0), before + full);
        EXPECT_EQ(room.ShotsCounted(1), 0);
        EXPECT_GE(room.boards[0]->hits, (full - 1) * gun.pelletsPerShot - 2) << "all struck";
        EXPECT_EQ(room.boards[1]->hits, 0) << "others only see it";
        EXPECT_GT(room.Count(0, "Hole"), 0);
        EXPECT_GT(room.Count(1, "Hole"), 0);
        EXPECT_TRUE(room.RunUntil([&] { return gun.BulletsLeft() > 0 && !gun.isReloading; }, 10)) << "he still fires";
        EXPECT_LT(gun.RemainingClips(), reserve);
        EXPECT_GE(gun.RemainingClips(), reserve - full);
        gun.SetAmmunition(0, 0);
        room.RunSeconds(1);
        EXPECT_EQ(room.Own(0).Weapons->GetCurrentGunID(), 5) << "nothing is left but what needs no rounds";
        room.HoldFire(0, false);
    }
}

TEST(GunsOfRoom, AreLoadedWhenAPlayerTakesThemAnewAfterTheLastRound) {
    GunRoom room;
    for (const auto& [loot, id] : {std::pair(LootType::AutoRifle_0, 0), {LootType::Launcher_0, 7}}) {
        bl_Gun& gun = room.Take(0, id);
        {
            auto as = room.As(0);
            gun.SetAmmunition(0, 0);
            room.Own(0).PickUpLoot(loot);
        }
        room.RunSeconds(0.5);
        EXPECT_EQ(gun.BulletsLeft(), gun.BulletsPerMagazine()) << gun.Info().Name;
    }
}

TEST(GunsOfRoom, ALauncherThatIsTakenAgainGetsNoSpareRockets) {
    GunRoom room;
    const bl_Gun& launcher = room.Take(0, 7);
    const int spare = launcher.RemainingClips();
    {
        auto as = room.As(0);
        room.Own(0).PickUpLoot(LootType::Launcher_0);
    }
    room.RunSeconds(0.5);
    EXPECT_EQ(launcher.RemainingClips(), spare);
}

TEST(GunsOfRoom, LeaveHolesOfTheUsualSizeAfterThoseThatGrewWithAThing) {
    GunRoom room;
    auto as = room.As(0);
    for (int shot = 0; shot < 2; ++shot) {
        GameObject& hole = *bl_ObjectPooling::Instance()->Instantiate("decal", {0, 2, 10}, Quaternion::Identity);
        EXPECT_EQ(hole.GetTransform().LossyScale().x, 1) << shot;
        GameObject& thing = GameObject::Create("Thing");
        hole.GetTransform().SetParent(&thing.GetTransform());
        thing.GetTransform().SetLocalScale(Vector3::One * 3);
        room.RunSeconds(13);  // until the hole is free again
    }
}

TEST(GunsOfRoom, FireOneShotForAClickHoweverLongTheyHaveRested) {
    GunRoom room;
    for (const int place : {1, 2, 3}) {
        bl_Gun& gun = room.Take(0, place);
        for (int rest = 10; rest < 22; ++rest) {
            room.RunSeconds(0.1f * float(rest) * gun.Info().FireRate);
            gun.FillMagazine();
            const int before = gun.BulletsLeft();
            room.HoldFire(0, true);
            room.RunSeconds(0.1);
            room.HoldFire(0, false);
            EXPECT_EQ(gun.BulletsLeft(), before - 1) << gun.Info().Name << " after " << rest << " tenths of its pause";
        }
    }
}

TEST(GunsOfRoom, TheCrowbarStrikesPlayersButNotThroughWalls) {
    GunRoom room;
    {
        auto as = room.As(1);
        room.Own(1).MoveTo({0, 0.1f, 2});
    }
    room.Take(0, GunId::Crowbar);
    room.RunSeconds(2.5);                            // until the players can be hurt
    for (const float height : {0.1f, 1.0f, 3.0f}) {  // a kerb, a fence and a wall
        Ref<GameObject> wall;
        {
            auto as = room.As(0);
            wall = GameObject::Create("Wall");
            wall->GetTransform().SetPosition({0, height / 2, 1});
            wall->AddComponent<BoxCollider>().SetSize({6, height, 0.2f});
        }
        const float before = room.Own(1).HitPoints();
        room.HoldFire(0, true);
        room.RunSeconds(0.1);
        room.HoldFire(0, false);
        room.RunSeconds(0.6);
        EXPECT_EQ(room.Own(1).HitPoints() < before, height < 2) << height;
        auto as = room.As(0);
        Destroy(*wall);
    }
}

TEST(GunsOfRoom, AreSeenReloadingUntilTheyAreFull) {
    GunRoom room;
    bl_Gun& rifle = room.Take(0, 0);
    rifle.SetAmmunition(1, 90);
    room.HoldFire(0, true);
    room.RunSeconds(0.6);  // longer than the last round needs
    room.HoldFire(0, false);
    room.RunSeconds(0.5);
    const auto& seen = *room.Seen(0, 1).GetComponent<bl_PlayerNetwork>();
    EXPECT_EQ(seen.FPState, PlayerFPState::Reloading);
    EXPECT_TRUE(room.RunUntil([&] { return !rifle.isReloading; }));
    room.RunSeconds(0.3);
    EXPECT_EQ(seen.FPState, PlayerFPState::Idle);
}

// Rounds of a shotgun go in one by one, each in half a second.
TEST(GunsOfRoom, AClickEndsTheReloadOfAShotgunThatHasRounds) {
    GunRoom room;
    bl_Gun& gun = room.Take(0, 2);
    const auto click = [&] {
        room.HoldFire(0, true);
        room.RunSeconds(0.1);
        room.HoldFire(0, false);
    };
    gun.SetAmmunition(1, 30);
    click();  // fires the last round, and the gun begins to reload by itself
    click();
    room.RunSeconds(1.2);
    ASSERT_TRUE(gun.isReloading) << "an empty gun goes on";
    click();
    room.RunSeconds(0.6);
    EXPECT_FALSE(gun.isReloading);
    EXPECT_GT(gun.BulletsLeft(), 0);
    EXPECT_LT(gun.BulletsLeft(), gun.BulletsPerMagazine());
}

TEST(GunsOfRoom, LatecomersSeeWaterAndFlamesThatFlowAlready) {
    for (const int place : {11, 18}) {
        GunRoom room;
        room.Take(0, place);
        for (const bool fires : {true, false, true}) {
            room.HoldFire(0, fires);
            const int late = room.ComeLate();
            room.RunSeconds(0.5);
            const auto* seen = room.Seen(0, late).GetComponent<bl_PlayerNetwork>()->CurrenGun();
            EXPECT_EQ(seen->stream->ActiveInHierarchy(), fires) << seen->Name();
        }
    }
}

TEST(GunsOfRoom, BeginAReloadAnewThatAChangeCutOffAndTheLastOfTwoStays) {
    GunRoom room;
    bl_Gun& rifle = room.Take(0, 0);
    rifle.SetAmmunition(1, 90);
    room.HoldFire(0, true);
    room.RunSeconds(0.6);
    room.HoldFire(0, false);
    ASSERT_TRUE(rifle.isReloading);
    {
        auto as = room.As(0);
        room.Own(0).ChangeWeapon(2);
        room.Own(0).ChangeWeapon(1);
    }
    room.RunSeconds(3);
    EXPECT_EQ(room.Own(0).Weapons->GetCurrentGunID(), 1);
    EXPECT_EQ(room.Seen(0, 1).GetComponent<bl_PlayerNetwork>()->CurrenGun()->GetWeaponID(), 1);
    EXPECT_EQ(rifle.BulletsLeft(), 0);
    room.Take(0, 0);
    room.RunSeconds(2.5);
    EXPECT_EQ(rifle.BulletsLeft(), 30);
    EXPECT_EQ(rifle.RemainingClips(), 60) << "one magazine, not two";
}

TEST(GunsOfRoom, ALauncherBlowsUpWhereItStrikesAndItsBlastCountsOnce) {
    GunRoom room;
    room.Take(0, 7);
    room.HoldFire(0, true);
    room.RunSeconds(0.2);
    EXPECT_EQ(room.Count(1, "Rocket"), 1) << "the others see it fly";
    room.HoldFire(0, false);
    room.RunSeconds(0.5);
    EXPECT_EQ(room.Count(0, "Explosion"), 1);
    EXPECT_EQ(room.Count(1, "Explosion"), 1);
    EXPECT_EQ(room.boards[0]->hits, 1);
    EXPECT_EQ(room.boards[1]->hits, 0);

    const struct {
        float distance;
        int damage;
    } cases[] = {{0, 100}, {5, 50}, {9.99f, 0}, {10, 0}, {500, 0}};
    for (const auto& [distance, damage] : cases)
        EXPECT_EQ(bl_ExplosionDamage::CalculatePlayerDamage(100, 10, distance), damage) << distance;
}

TEST(GunsOfRoom, ADroppedOneIsOfferedAndBelongsToWhoeverTakesItFirst) {
    GunRoom room;
    room.Take(0, 0).SetAmmunition(7, 20);
    {
        auto as = room.As(0);
        room.Own(0).Weapons->ThrowCurrent(false, room.Own(0).transform.Position() + Vector3(-3, 1, 0));
    }
    room.RunSeconds(1);
    const auto lying = [&](int player) {
        auto as = room.As(player);
        return FindComponent<bl_GunPickUp>();
    };
    ASSERT_TRUE(lying(0) && lying(1));
    const int late = room.ComeLate();
    ASSERT_TRUE(lying(late));
    {
        auto as = room.As(1);
        room.Own(1).Weapons->GetGunOnListById(0)->SetAmmunition(0, 0);
        room.Own(1).MoveTo(lying(1)->transform.Position());
    }
    room.RunSeconds(1);
    EXPECT_NE(room.Own(1).Weapons->GetCurrentGunID(), 0) << "he may need what he holds";
    ASSERT_TRUE(lying(0));
    {
        auto as = room.As(1);
        const auto prompt = bl_InputInteractionIndicator::Instance();
        ASSERT_TRUE(prompt->content->ActiveSelf());
        prompt->OnClick();
    }
    room.RunSeconds(1);
    EXPECT_FALSE(lying(0) || lying(1) || lying(late));
    EXPECT_EQ(room.Own(1).Weapons->GetCurrentGunID(), 0);
    EXPECT_EQ(room.Own(1).Weapons->CurrentGun->BulletsLeft(), 7);
    EXPECT_EQ(room.Own(1).Weapons->CurrentGun->RemainingClips(), 20);

    // The player holds the same gun now, and takes the rounds of the next one by touching it.
    {
        auto as = room.As(0);
        room.Own(0).Weapons->ThrowCurrent(false, room.Own(1).transform.Position() + Vector3::Up);
    }
    room.RunSeconds(1);
    EXPECT_FALSE(lying(0) || lying(1));
    EXPECT_EQ(room.Own(1).Weapons->CurrentGun->RemainingClips(), 40);
}

TEST(GunsOfRoom, OfTwoThatLieTogetherTheOtherIsOfferedNext) {
    GunRoom room;
    const Vector3 place = room.Own(0).transform.Position() + Vector3(-3, 1, 0);
    for (const int gun : {0, 7}) {
        room.Take(0, gun);
        auto as = room.As(0);
        room.Own(0).Weapons->ThrowCurrent(false, place + Vector3::Forward * (gun * 0.12f));
    }
    room.RunSeconds(1);
    room.Take(1, 3);
    {
        auto as = room.As(1);
        const auto guns = FindComponents<bl_GunPickUp>();
        ASSERT_EQ(guns.size(), 2);
        room.Own(1).MoveTo((guns[0]->transform.Position() + guns[1]->transform.Position()) / 2);
    }
    std::set<std::string> offers;
    for (int taken = 0; taken < 2; ++taken) {
        room.RunSeconds(1);
        auto as = room.As(1);
        const auto prompt = bl_InputInteractionIndicator::Instance();
        ASSERT_TRUE(prompt->content->ActiveSelf()) << taken;
        offers.insert(prompt->descriptionText->GetText());
        prompt->OnClick();
    }
    EXPECT_EQ(offers.size(), 2);
}

// A shot pushes a thing whichever device controls it.
TEST(GunsOfRoom, PushWhatAnotherDeviceMoves) {
    GunRoom room;
    Ref<Body> boxes[2];
    for (int player : {0, 1}) {
        auto as = room.As(player);
        Destroy(room.boards[player]->gameObject);
        GameObject& box = GameObject::Create("Box");
        box.GetTransform().SetPosition({3, 1.2f, 6});
        box.AddComponent<BoxCollider>().SetSize({1.5f, 2.4f, 0.5f});
        boxes[player] = box.AddComponent<Body>();
        boxes[player]->SetMass(5);
    }
    for (const int gun : {0, 7}) {
        room.Take(1, gun);
        for (int player : {0, 1}) {  // the last shots may have knocked the box over
            auto as = room.As(player);
            boxes[player]->SetVelocity({});
            boxes[player]->transform.SetPose({3, 1.2f, 6}, {});
        }
        const float before = boxes[0]->transform.Position().z;
        room.HoldFire(1, true);
        room.RunSeconds(0.3);
        room.HoldFire(1, false);
        room.RunSeconds(0.7);
        EXPECT_GT(boxes[0]->transform.Position().z, before + 0.1f) << gun;
    }
}

TEST(GunsOfRoom, WhoIsStunnedIsHeardUntilHeIsFree) {
    GunRoom room;
    room.RunSeconds(3);  // until the players can be hurt
    {
        auto as = room.As(1);
        room.Own(1).MoveTo({0, 0.1f, 5});
    }
    {
        auto as = room.As(0);
        room.Own(0).PickUpLoot(LootType::Shocker);
        room.Own(0).LookAlong(Quaternion::LookRotation(Vector3(0, 1.2f, 5) - room.Own(0).Eyes()->transform.Position()));
    }
    room.RunSeconds(1);
    room.HoldFire(0, true);
    room.RunSeconds(0.2);
    room.HoldFire(0, false);
    room.RunSeconds(0.2);
    for (const int player : {0, 1}) {
        EXPECT_TRUE(room.Seen(1, player).shockedSound->ActiveSelf()) << player;
        EXPECT_GE(room.Count(player, "Sparks"), 1) << player;
    }
    room.RunSeconds(NetPlayer::longestStun);
    for (const int player : {0, 1}) EXPECT_FALSE(room.Seen(1, player).shockedSound->ActiveSelf()) << player;
}

TEST(GunsOfRoom, WhoDiesStunnedIsNoLongerToldThatHeIs) {
    GunRoom room;
    room.RunSeconds(3);  // until the players can be hurt
    const auto isTold = [&] {
        auto as = room.As(1);
        return MainUIManager::Instance()->uiTimer->timerObject->ActiveSelf();
    };
    {
        auto as = room.As(1);
        room.Own(1).Stun(10, 0);
    }
    room.RunSeconds(0.5);
    EXPECT_TRUE(isTold());
    {
        auto as = room.As(1);
        room.Own(1).TakeHit({.amount = 1000, .countedBy = Hit::Device::Victim});
    }
    room.RunSeconds(0.5);
    EXPECT_FALSE(isTold());
}

TEST(GunsOfRoom, AStrangerCanOnlySayWhatAGunDoes) {
    GunRoom room;
    room.Take(0, 7);
    {
        auto as = room.As(1);  // calls methods on the body of the other player
        NetworkView& victim = *ViewOf(room.Seen(0, 1).gameObject);
        victim.Call("RPCFireCustom", Target::Others, ValueTable{{"position", Vector3()}, {"rotation", Quaternion()}});
        victim.Call("RPCSetWBlocked", Target::Others, 1);
        const Vector3 far(300, 1, 0);
        bl_RealtimeNetwork::SendDataOverNetwork(
            PropertiesKeys::WeaponPickUpEvent,
            {{"type", 1}, {"name", "x"}, {"gunID", 0}, {"info", ValueList{5, 5, 0}}, {"origin", far}, {"dir", far}});
        bl_RealtimeNetwork::SendDataOverNetwork(PropertiesKeys::WeaponPickUpEvent, {{"type", 1}, {"info", "x"}});
    }
    {
        auto as = room.As(0);  // calls methods on his own body, with places that are far away
        room.Own(0).GetComponent<bl_PlayerNetwork>()->SyncCustomProjectile(
            {{"position", Vector3(300, 1, 0)}, {"rotation", Quaternion()}});
        room.Own(0).GetComponent<bl_PlayerNetwork>()->ReplicateFire(GunType::Machinegun, Vector3(3e38f, 3e38f, 0), {});
    }
    room.RunSeconds(0.3);
    for (int player : {0, 1}) {
        auto as = room.As(player);
        EXPECT_EQ(room.Count(player, "Rocket") + room.Count(player, "Bullet"), 0);
        EXPECT_FALSE(FindComponent<bl_GunPickUp>());
    }
    EXPECT_TRUE(room.Own(0).Weapons->HasAWeaponActive());
}

TEST(Guns, SwingWithThePlayersStepsAlsoInSlowMotion) {
    int turns[2] = {};  // at the usual speed, in slow motion
    for (const bool slow : {false, true}) {
        MatchRoom room(1);
        room.RunSeconds(1);
        auto as = room.As(0);
        const Transform& hands = FindComponent<bl_WeaponBob>()->transform;
        Time().SetScale(slow ? 0.1f : 1);
        Time().SetPhysicsStep(slow ? 0.002f : 0.02f);
        Input().Press(Key::W);
        float before = hands.LocalPosition().x, way = 0;
        for (int frame = 0; frame < (slow ? 1200 : 120); ++frame) {
            room.Step();
            const float moved = hands.LocalPosition().x - std::exchange(before, hands.LocalPosition().x);
            turns[slow] += moved * way < 0;
            if (moved != 0) way = moved;
        }
    }
    EXPECT_GT(turns[false], 3);
    EXPECT_NEAR(turns[true], turns[false], 2);
}

TEST(GunsOfRoom, KickUpToTheirMaximum) {
    TestWorld world;
    auto& recoil = GameObject::Create("Hands").AddComponent<bl_Recoil>();
    const struct { float before, amount, after; } cases[] = {{4, 3, 5}, {1, 2, 3}, {1, -3, 0}, {358, 1, 5}};
    for (const auto& [before, amount, after] : cases) {
        recoil.Recoil = before;
        recoil.SetRecoil({amount, 2});
        EXPECT_EQ(recoil.Recoil, after);
    }
}

}  // namespace
}  // namespace game::TarnwickOnline
