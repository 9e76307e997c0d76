#include <gtest/gtest.h>

#include "actors/SeenBounds.h"
#include "core/CustomGameplayTools.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Text.h"
#include "game/online/BuildersRoom.h"
#include "online/play/OnlineActorKinds.h"
#include "online/play/OnlineInteractableGravyObject.h"
#include "online/session/hud/bl_KillFeedUI.h"

namespace game::TarnwickOnline {
namespace {

struct Arena : BuildersRoom {
    Arena() : BuildersRoom(2) {}

    int Spawn(const char* kind, Vector3 place) {
        auto as = As(0);
        GameObject* made = Realtime().InstantiateForRoom(std::string("Prefabs/") + kind, place, Quaternion::Identity);
        return made ? ViewOf(*made)->Id() : 0;
    }
    // The fighter with this view on the device of the player; null when there is none.
    CombatActorBase* Fighter(int player, int view) {
        auto as = As(player);
        const NetworkView* found = Realtime().FindView(view);
        return found ? found->GetComponent<CombatActorBase>() : nullptr;
    }
    void WakeUp(int view) {
        auto as = As(1);
        CustomGameplayTools::InvokeActionForAllGameTypes("Activate", Fighter(1, view), {}, Target::All);
    }
};

TEST(SimplerFighters, FightEachOtherAndAreTheSameForAll) {
    for (const char* kind : {"Characters/Vorlim", "Items/Enemies/GToilet", "Items/Enemies/Shooter",
                             "Items/Enemies/Stalker", "Items/Enemies/Flyer"}) {
        SCOPED_TRACE(kind);
        Arena arena;
        arena.SetLine(1, 0.15, 0.01, 0.1);
        const int foe = arena.Spawn(kind, {0, 0, 12}), agent = arena.Spawn("Items/Allies/Agent", {0, 0, 17});
        ASSERT_TRUE(foe && agent);
        arena.RunSeconds(1);
        ASSERT_TRUE(arena.Fighter(1, foe) && arena.Fighter(1, agent));
        EXPECT_FALSE(arena.Fighter(0, foe)->IsActive) << "nobody has woken him";
        arena.Fighter(0, agent)->health->currentHp = arena.Fighter(1, agent)->health->currentHp = 15;
        arena.WakeUp(foe);
        arena.WakeUp(agent);
        for (int second = 0; second < 20 && !arena.Fighter(0, agent)->dead; ++second) arena.RunSeconds(1);
        arena.RunSeconds(0.5);
        for (int player : {0, 1}) {
            const CombatActorBase* victim = arena.Fighter(player, agent);
            ASSERT_TRUE(victim) << player;
            EXPECT_TRUE(victim->dead) << player;
            EXPECT_EQ(victim->Deaths, 1) << player;
        }
        if (arena.Fighter(1, foe)) {
            EXPECT_LT(
                (arena.Fighter(0, foe)->transform.Position() - arena.Fighter(1, foe)->transform.Position()).Length(), 1)
                << "he walks for one and stands for the other";
        }
    }
}

TEST(SimplerFighters, FriendsReadWhichFighterHasKilledAPlayer) {
    const std::pair<const char*, const char*> kinds[] = {
        {"Items/Enemies/GToilet", "Flush"}, {"Items/Enemies/Shooter", "Private Privy"}, {nullptr, "Big Pinch"}};
    for (const auto& [kind, name] : kinds) {
        Arena arena;
        if (kind) {
            const int foe = arena.Spawn(kind, {0, 0, 9});
            arena.RunSeconds(2);
            arena.WakeUp(foe);
        } else {
            arena.Place(0, GameObjectType::ToiletCrab, {0, 0, 9});
            auto as = arena.As(0);
            ShootButton::ActivateEnemies();
        }
        std::string story;
        for (int second = 0; second < 40 && story.empty(); ++second) {
            arena.RunSeconds(1);
            for (const int player : {0, 1}) {
                auto as = arena.As(player);
                for (const auto* line : FindComponents<bl_KillFeedUIBinding>()) story += line->WeaponText->GetText();
            }
        }
        EXPECT_EQ(story, std::string("killed by Bot ") + name);
    }
}

TEST(SimplerFighters, EachBulletHurtsOnce) {
    Arena arena;
    const int agent = arena.Spawn("Items/Allies/Agent", {0, 0, 12});
    arena.RunSeconds(1);
    const int before = arena.Fighter(0, agent)->health->currentHp;
    arena.Spawn("Projectiles/ToiletBullet", {0, 1, 8});
    arena.RunSeconds(1.5);
    EXPECT_EQ(before - arena.Fighter(0, agent)->health->currentHp, 40);
}

TEST(SimplerFighters, NoDeviceMakesThemHuge) {
    Arena arena;
    const int agent = arena.Spawn("Items/Allies/Agent", {0, 0, 12});
    arena.RunSeconds(1);
    const Vector3 usual = arena.Fighter(1, agent)->transform.LocalScale();
    arena.Fighter(0, agent)->transform.SetLocalScale(Vector3::One * 2000);
    arena.RunSeconds(1);
    EXPECT_EQ(arena.Fighter(1, agent)->transform.LocalScale(), usual);
}

TEST(SimplerFighters, AreForWhoComesLateWhatHasBecomeOfThem) {
    Arena arena;
    const int dead = arena.Spawn("Items/Allies/Agent", {0, 0, 8}),
              burning = arena.Spawn("Items/Allies/Agent", {6, 0, 8});
    arena.RunSeconds(1);
    {
        auto as = arena.As(1);
        arena.Fighter(1, dead)->health->TakeHit({.amount = 1000, .by = arena.Own(1)});
    }
    arena.RunSeconds(3);
    {
        auto as = arena.As(0);
        arena.Fighter(0, burning)->Burn(Flammable::Touches);
    }
    const int late = arena.ComeLate();
    arena.RunSeconds(2);
    const auto hips = [&](int player) {
        auto as = arena.As(player);
        return arena.Fighter(player, dead)->body->rootBone->Position();
    };
    ASSERT_TRUE(arena.Fighter(late, dead) && arena.Fighter(late, burning));
    EXPECT_TRUE(arena.Fighter(late, dead)->dead);
    EXPECT_LT((hips(late) - hips(0)).Length(), 0.5f) << "he lies somewhere else";
    EXPECT_TRUE(arena.Fighter(late, burning)->burned);
    EXPECT_FALSE(arena.Fighter(late, burning)->dead);
}

TEST(SimplerFighters, LieOnTheGroundWhenTheyAreDeadAndCanBeRevived) {
    Arena arena;
    const int foe = arena.Spawn("Items/Enemies/GToilet", {0, 0, 12});
    arena.RunSeconds(1);
    const auto solid = [&](int player) {
        auto as = arena.As(player);
        return arena.Fighter(player, foe)->GetComponent<Collider>()->GetBounds();
    };
    const float height = solid(0).Max().y;
    const auto tell = [&](const char* method) {
        {
            auto as = arena.As(1);
            CustomGameplayTools::InvokeActionForAllGameTypes(method, arena.Fighter(1, foe), {}, Target::All);
        }
        arena.RunSeconds(2);
    };
    tell("ToolGunDie");
    for (int player : {0, 1}) {
        auto as = arena.As(player);
        const Transform& fighter = arena.Fighter(player, foe)->transform;
        EXPECT_GT(SeenBounds(fighter.Find("Body")->gameObject, fighter).Min().y + fighter.Position().y, -0.4f)
            << player << ": half of it is in the ground";
        EXPECT_LT(solid(player).Max().y, height * 0.7f) << player << ": something unseen stands there";
        EXPECT_NEAR(solid(player).Min().y, 0, 0.1f) << player;
    }
    tell("ToolGunResurrect");
    for (int player : {0, 1}) {
        EXPECT_NEAR(arena.Fighter(player, foe)->transform.Position().y, 0, 0.1f) << player;
        EXPECT_NEAR(solid(player).Max().y, height, 0.1f) << player;
    }
}

TEST(SimplerFighters, OneWhoFliesBurstsForAll) {
    Arena arena;
    const int flyer = arena.Spawn("Items/Enemies/Flyer", {0, 5, 12});
    arena.RunSeconds(1);
    {
        auto as = arena.As(1);
        arena.Fighter(1, flyer)->health->TakeHit({.amount = 1000, .by = arena.Own(1)});
    }
    arena.RunSeconds(1);
    for (int player : {0, 1}) {
        EXPECT_FALSE(arena.Fighter(player, flyer)) << player << ": it hangs dead in the air";
        auto as = arena.As(player);
        const GameObject* blast = GameObject::Find("Explosive");
        EXPECT_TRUE(blast && blast->ActiveInHierarchy()) << player;
    }
}

TEST(SimplerFighters, HuntPlayersAndGoOnWhenTheirHostLeaves) {
    Arena arena;
    const int foe = arena.Spawn("Items/Enemies/GToilet", {3, 0, 24});
    ASSERT_NE(foe, 0);
    arena.RunSeconds(1);
    arena.WakeUp(foe);
    arena.RunSeconds(1);
    {
        auto as = arena.As(0);
        Realtime().LeaveRoom();
    }
    arena.RunSeconds(2);
    ASSERT_TRUE(arena.Fighter(1, foe));
    const auto hitPoints = [&] {
        auto as = arena.As(1);
        return arena.Own(1).HitPoints();
    };
    const int before = int(hitPoints());
    for (int second = 0; second < 15 && int(hitPoints()) == before; ++second) arena.RunSeconds(1);
    EXPECT_LT(int(hitPoints()), before);
}

TEST(SimplerFighters, StandStillOnAllDevicesOnceTheirFightOrFireIsOver) {
    Arena arena;
    const int shooter = arena.Spawn("Items/Enemies/Shooter", {0, 0, 12});
    const auto areIn = [&](const char* state) {
        return std::ranges::all_of(std::vector{0, 1}, [&](int player) {
            return arena.Fighter(player, shooter)->anim->CurrentState().Is(state);
        });
    };
    arena.RunSeconds(1);
    arena.Fighter(0, shooter)->meshAgent->speed = 0;  // the shooter has its target in reach at once and never runs
    arena.WakeUp(shooter);
    EXPECT_TRUE(arena.RunUntil([&] { return areIn("Shoot"); }));
    {
        auto as = arena.As(0);
        arena.Fighter(0, shooter)->Deactivate();
    }
    arena.RunSeconds(1);
    EXPECT_TRUE(areIn("mixamo_com_idle")) << "he fights the air";
    {
        auto as = arena.As(0);
        arena.Fighter(0, shooter)->Burn(Flammable::Touches);
    }
    arena.RunSeconds(1);
    EXPECT_TRUE(areIn("Agony"));
    arena.RunSeconds(6);
    for (int player : {0, 1}) EXPECT_FALSE(arena.Fighter(player, shooter)->burned) << player;
    EXPECT_TRUE(areIn("mixamo_com_idle")) << "he flails without flames";
    {
        auto as = arena.As(0);
        arena.Fighter(0, shooter)->health->currentHp = 10;
        arena.Fighter(0, shooter)->Burn(Flammable::Touches);
    }
    arena.RunSeconds(2);
    EXPECT_TRUE(areIn("mixamo_com_dead")) << "he flails though he is dead";
}

TEST(SimplerFighters, FlashWhenTheyShootAndAreHeardWhenTheyBurn) {
    Arena arena;
    const int shooter = arena.Spawn("Items/Enemies/Shooter", {0, 0, 12});
    arena.RunSeconds(1);
    arena.WakeUp(shooter);
    for (int player : {0, 1})
        EXPECT_TRUE(arena.RunUntil([&] {
            const auto& muzzle = *dynamic_cast<ShooterActor&>(*arena.Fighter(player, shooter)).shootPoint;
            return std::ranges::any_of(muzzle.GetComponentsInChildren<ParticleSystem>(),
                                       [](const ParticleSystem* flash) { return !flash->Particles().empty(); });
        })) << player;
    {
        auto as = arena.As(0);
        arena.Fighter(0, shooter)->Burn(Flammable::Touches);
    }
    arena.RunSeconds(1);
    for (int player : {0, 1}) {
        auto as = arena.As(player);
        const auto* crackling = arena.Fighter(player, shooter)->fireFx->GetComponent<AudioSource>();
        EXPECT_TRUE(crackling && crackling->IsPlaying()) << player;
    }
}

TEST(SimplerFighters, AreHeardByAllWhenTheyAttackOrAreHit) {
    for (const char* kind : {"Characters/Vorlim", "Items/Enemies/GToilet", "Items/Enemies/Shooter",
                             "Items/Enemies/Stalker", "Items/Enemies/Flyer"}) {
        SCOPED_TRACE(kind);
        Arena arena;
        const int foe = arena.Spawn(kind, {3, 0, 9});
        arena.RunSeconds(1);
        const auto isHeard = [&](int player) {
            auto as = arena.As(player);
            return std::ranges::any_of(arena.Fighter(player, foe)->GetComponentsInChildren<AudioSource>(),
                                       &AudioSource::IsPlaying);
        };
        {
            auto as = arena.As(1);
            arena.Fighter(1, foe)->health->TakeHit({.amount = 1, .by = arena.Own(1)});
        }
        EXPECT_TRUE(arena.RunUntil([&] { return isHeard(0) && isHeard(1); }, 0.3));
        arena.RunSeconds(1);
        EXPECT_FALSE(isHeard(0) || isHeard(1));
        arena.WakeUp(foe);
        EXPECT_TRUE(arena.RunUntil([&] { return isHeard(0) && isHeard(1); }));
    }
}

TEST(SimplerFighters, MoveTheirLegsAndShowEachBlowOnAllDevices) {
    const std::pair<const char*, float> kinds[] = {
        {"Characters/Vorlim", 20}, {"Items/Enemies/GToilet", 20}, {"Items/Enemies/Flyer", 2000}};
    for (const auto& [kind, least] : kinds) {
        SCOPED_TRACE(kind);
        Arena arena;
        const int foe = arena.Spawn(kind, {3, 0, 14}), agent = arena.Spawn("Items/Allies/Agent", {3, 0, 24});
        arena.RunSeconds(1);
        for (int player : {0, 1}) arena.Fighter(player, agent)->health->currentHp = 5000;
        // Returns by how many degrees a second the parts of the foe's body turn, on the device where they turn less.
        const auto turns = [&](int seconds) {
            float sums[2] = {};
            std::vector<Quaternion> before[2];
            for (int i = 0; i <= 10 * seconds; ++i, arena.RunSeconds(0.1))
                for (int player : {0, 1}) {
                    std::vector<Quaternion> now;
                    for (const Transform* part : arena.Fighter(player, foe)->GetComponentsInChildren<Transform>(true))
                        now.push_back(part->LocalRotation());
                    for (size_t part = 1; part < before[player].size(); ++part)
                        sums[player] += Quaternion::Angle(before[player][part], now[part]);
                    before[player] = std::move(now);
                }
            return std::min(sums[0], sums[1]) / float(seconds);
        };
        arena.WakeUp(foe);
        arena.RunSeconds(0.5);
        EXPECT_GT(turns(1), 100) << "it glides along";
        ASSERT_TRUE(arena.RunUntil([&] { return arena.Fighter(0, foe)->isFighting; }));
        arena.RunSeconds(3);
        EXPECT_GT(turns(4), least) << "only its first blow is seen, or its rotors stand still";
    }
}

TEST(SimplerFighters, FallToTheGroundBelowAPortal) {
    Arena arena;
    const int foe = arena.Spawn("Items/Enemies/GToilet", {0, 0, 12});
    arena.RunSeconds(1);
    {
        auto as = arena.As(0);
        Transform& exit = GameObject::Create("Exit").GetTransform();
        exit.SetPosition({4, 5, 12});
        arena.Fighter(0, foe)->body->TeleportTo(exit, {});
    }
    arena.RunSeconds(3);
    for (int player : {0, 1}) EXPECT_LT(arena.Fighter(player, foe)->transform.Position().y, 1) << player;
}

TEST(SimplerFighters, StopAttackingWhileTheyFloat) {
    for (const char* kind : {"Items/Enemies/GToilet", "Items/Enemies/Stalker"}) {
        SCOPED_TRACE(kind);
        Arena arena;
        const int foe = arena.Spawn(kind, {0, 0, 14}), agent = arena.Spawn("Items/Allies/Agent", {0, 0, 17});
        arena.RunSeconds(1);
        for (int player : {0, 1}) arena.Fighter(player, agent)->health->currentHp = 5000;
        arena.WakeUp(foe);
        ASSERT_TRUE(arena.RunUntil([&] { return arena.Fighter(0, foe)->isFighting; }));
        arena.RunSeconds(1);
        {
            auto as = arena.As(1);
            arena.Fighter(1, foe)->body->ApplyLevitation({});
        }
        arena.RunSeconds(1);
        for (int player : {0, 1}) {
            EXPECT_TRUE(arena.Fighter(player, foe)->anim->CurrentState().Is("mixamo_com_idle")) << player;
            const auto* stalker = dynamic_cast<Stalker*>(arena.Fighter(player, foe));
            EXPECT_FALSE(stalker && stalker->laser->gameObject.ActiveSelf()) << player;
        }
    }
}

TEST(SimplerFighters, TheBeamOfAStalkerEndsForAllWhenTheHostLeaves) {
    Arena arena;
    const int stalker = arena.Spawn("Items/Enemies/Stalker", {0, 0, 18});
    arena.Spawn("Items/Allies/Agent", {0, 0, 22});
    const int third = arena.ComeLate();
    arena.RunSeconds(1);
    arena.WakeUp(stalker);
    const auto burns = [&](int player) {
        auto as = arena.As(player);
        return dynamic_cast<Stalker&>(*arena.Fighter(player, stalker)).laser->gameObject.ActiveSelf();
    };
    arena.RunSeconds(2);
    ASSERT_TRUE(burns(1) && burns(third));
    {
        auto as = arena.As(0);
        Realtime().LeaveRoom();
    }
    arena.RunSeconds(0.2);
    for (int player : {1, third}) {
        auto as = arena.As(player);
        arena.Fighter(player, stalker)->Deactivate();
    }
    arena.RunSeconds(1);
    for (int player : {1, third}) {
        EXPECT_FALSE(burns(player)) << player;
        EXPECT_TRUE(arena.Fighter(player, stalker)->anim->CurrentState().Is("mixamo_com_idle")) << player;
    }
}

}  // namespace
}  // namespace game::TarnwickOnline
