#include "actors/CombatActorHealth.h"
#include "game/online/vehicles/TankRoom.h"
#include "online/vehicles/guns/GunParts.h"
#include "online/vehicles/guns/Missile.h"
#include "online/vehicles/guns/ProjectileWeaponUnit.h"
#include "online/vehicles/guns/Triggerable.h"
#include "online/vehicles/guns/Turret.h"

#include <gtest/gtest.h>

namespace game::DraxumCOnline::Orvennic {
namespace {

// Guns that stand by themselves: one that a player fires, one with missiles, and one that looks for its targets.
const ResourceMaker<GameObject> plainGun("Network/Test/Gun",
                                         [] {
                                             GameObject& gun = GameObject::CreateTemplate("Gun");
                                             AddBarrel(gun, "Bolt");
                                             return &gun;
                                         }),
    launcher("Network/Test/Launcher",
             [] {
                 GameObject& gun = GameObject::CreateTemplate("Launcher");
                 AddBarrel(gun, "Missile");
                 gun.AddComponent<TargetLocker>();
                 gun.AddComponent<MissileWeapon>();
                 return &gun;
             }),
    turret("Network/Test/Turret", [] {
        GameObject& base = GameObject::CreateTemplate("Turret");
        base.AddComponent<NetworkView>();
        const auto add = [](const char* name, Transform& parent) -> GameObject& {
            return GameObject::Create(name, &parent);
        };
        GameObject& side = add("Side", base.GetTransform());
        GameObject& barrel = add("Barrel", side.GetTransform());
        AddBarrel(add("Muzzle", barrel.GetTransform()), "Bolt");
        barrel.AddComponent<Triggerable>();
        barrel.AddComponent<GunWeapon>();
        base.AddComponent<GimbalController>([&](GimbalController& gimbal) {
            gimbal.horizontalPivot = side.GetTransform();
            gimbal.verticalPivot = barrel.GetTransform();
        });
        base.AddComponent<TargetSelector>().selectsNearest = true;
        base.AddComponent<GunTurret>();
        return &base;
    });

// Three players with bad lines, and a monster that stands still.
class ShootingRange : public TankRoom {
public:
    ShootingRange() : TankRoom(3) {
        monster = PutType(0, GameObjectType::GToilet, {-12, 0.1f, 20});
        for (const int player : {1, 2}) SetLine(player, 0.15, 0.02, 0.1);
        RunSeconds(1);
    }
    float Health() {
        auto as = As(0);
        return Find<CombatActorHealth>(0, monster)->currentHp;
    }
    Vector3 Middle(int player) {
        auto as = As(player);
        return MiddleOf(Find<CombatActorHealth>(player, monster)->transform);
    }
    // Records where the shots of a gun strike, on each device.
    void Watch(int gun) {
        for (int player = 0; player < 3; ++player) {
            auto as = As(player);
            auto& barrel = *Find<ProjectileWeaponUnit>(player, gun);
            barrel.onProjectileLaunched.Add([this, player](Projectile& shot) {
                launched[player]++;
                shot.collisionScanner->onHitDetected.Clear();
                shot.collisionScanner->onHitDetected.Add([this, player, &shot](const RaycastHit& hit) {
                    struck[player].push_back(hit.point);
                    shot.detonator->Detonate(hit);
                });
            });
        }
    }

    int monster = 0;
    int launched[3] = {};
    std::vector<Vector3> struck[3];
};

TEST(Shots, FlyFromTheirGunToTheSameTargetForAllAndHurtOnce) {
    ShootingRange room;
    const int gun = room.Put(1, "Test/Gun", {-12, 1.2f, -10});
    room.RunSeconds(1);
    room.Watch(gun);
    const float before = room.Health();
    for (int shot = 1; shot <= 3; ++shot) {
        {
            auto as = room.As(1);
            auto& barrel = *room.Find<ProjectileWeaponUnit>(1, gun);
            barrel.Aim(room.Middle(1));
            barrel.Fire();
        }
        room.RunSeconds(2);
        EXPECT_FLOAT_EQ(room.Health(), std::max(before - 80.0f * float(shot), 0.0f));
    }
    for (int player = 0; player < 3; ++player) {
        EXPECT_EQ(room.launched[player], 3) << player;
        ASSERT_GE(room.struck[player].size(), 1u) << player;
        EXPECT_LT(Vector3::Distance(room.struck[player].front(), room.struck[1].front()), 0.5f) << player;
    }
    {
        auto as = room.As(2);  // this player doesn't control the gun
        room.Find<ProjectileWeaponUnit>(2, gun)->Fire();
    }
    room.RunSeconds(1);
    EXPECT_EQ(room.launched[0], 3);
}

TEST(Shots, HurtWhomTheyStrikeAndNotHisNeighbour) {
    ShootingRange room;
    const int target = room.PutType(0, GameObjectType::GToilet, {-7, 0.1f, 20});
    const int gun = room.Put(1, "Test/Gun", {-7, 1.2f, -10});
    room.RunSeconds(1);
    const auto health = [&] {
        auto as = room.As(0);
        return room.Find<CombatActorHealth>(0, target)->currentHp;
    };
    const float before = health(), ofNeighbour = room.Health();
    {
        auto as = room.As(1);
        auto& barrel = *room.Find<ProjectileWeaponUnit>(1, gun);
        barrel.Aim(MiddleOf(room.Find<CombatActorHealth>(1, target)->transform));
        barrel.Fire();
    }
    room.RunSeconds(2);
    EXPECT_FLOAT_EQ(health(), before - 80);
    EXPECT_FLOAT_EQ(room.Health(), ofNeighbour);
}

TEST(Shots, MissilesOfAGuestFollowHisTargetOnEveryDevice) {
    ShootingRange room;
    const int gun = room.Put(1, "Test/Launcher", {-12, 4, -30});
    room.RunSeconds(1);
    room.Watch(gun);
    const float before = room.Health();
    {
        auto as = room.As(1);
        auto* weapon = room.Find<MissileWeapon>(1, gun);
        weapon->targetLocker->SetTarget(&room.Find<CombatActorHealth>(1, room.monster)->transform);
    }
    room.RunSeconds(3);
    for (int player = 0; player < 3; ++player)
        EXPECT_TRUE(room.Find<MissileWeapon>(player, gun)->targetLocker->IsLocked()) << player;
    {
        auto as = room.As(1);
        // The missile has to turn towards its target.
        room.Find<Transform>(1, gun)->SetRotation(Quaternion::Euler(-25, 14, 0));
        room.Find<MissileWeapon>(1, gun)->TriggerOnce();
    }
    room.RunSeconds(6);
    EXPECT_FLOAT_EQ(room.Health(), std::max(before - 80, 0.0f));
    for (int player = 0; player < 3; ++player) EXPECT_EQ(room.launched[player], 1) << player;
}

TEST(Shots, AnAutomaticTurretFightsForItsControllerAlone) {
    ShootingRange room;
    const int turret = room.Put(1, "Test/Turret", {-12, 1.2f, -10});
    ASSERT_TRUE(room.RunUntil([&] { return room.Health() <= 0; }, 30));
    room.Watch(turret);
    room.monster = room.PutType(0, GameObjectType::GToilet, {-16, 0.1f, 22});
    EXPECT_TRUE(room.RunUntil([&] { return room.Health() <= 0; }, 30));
    room.RunSeconds(3);
    const int shots = room.launched[1];
    EXPECT_GT(shots, 0);
    for (int player = 0; player < 3; ++player) EXPECT_EQ(room.launched[player], shots) << player;
    room.RunSeconds(4);
    EXPECT_EQ(room.launched[1], shots) << "nobody is left to shoot at";
}

TEST(Shots, ATurretLeadsAMonsterThatFliesPast) {
    TankRoom room(1);
    const int flyer = room.Put(0, "Prefabs/Items/Enemies/Flyer", {-20, 40, 200});
    room.RunSeconds(2);  // until it can be hurt
    CombatActorHealth& health = *room.Find<CombatActorHealth>(0, flyer);
    health.transform.SetLocalScale(Vector3::One * 4);
    health.maxHP = health.currentHp = 10000;
    const int turret = room.Put(0, "Test/Turret", {-12, 40, 0});
    int shots = 0;
    room.Find<ProjectileWeaponUnit>(0, turret)->onProjectileLaunched.Add([&](Projectile&) { ++shots; });
    const float before = health.currentHp;
    for (int frame = 0; frame < 8 * 60; ++frame) {
        {
            auto as = room.As(0);
            health.transform.SetPosition(health.transform.Position() + Vector3(5.5f / 60, 0, 0));
        }
        room.Step();
    }
    EXPECT_GT(shots, 10);
    EXPECT_GT((before - health.currentHp) / 80, 0.8f * float(shots));
}

}  // namespace
}  // namespace game::DraxumCOnline::Orvennic
