#include "online/play/ToolGunOnline.h"

#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "core/ModeRules.h"
#include "engine/data/Resources.h"
#include "engine/physics/CapsuleCollider.h"
#include "game/actors/ActorRoom.h"
#include "game/player/Avatar.h"
#include "online/lobby/GameMode.h"
#include "online/play/WaterGun_Online.h"
#include "online/session/bl_PlayerReferences.h"
#include "weapons/Rail.h"
#include "world/BlackHole.h"

namespace game {
namespace {

// Three players in a room. One of them has a tool gun and stands in front of an object that player 1 has placed.
class ToolRoom : public ActorRoom {
public:
    const int shooter;
    int actor;

    explicit ToolRoom(GameObjectType type = GameObjectType::CameraMan, int shooter = 0)
        : ActorRoom(3), shooter(shooter), actor(Spawn(1, type, {0, 0, 4})) {
        auto as = As(shooter);
        NetPlayer& player = BuildAvatar(GameObject::Create("Avatar"));
        player.transform.SetPosition({0, 1, 0});
        gun = player.GetComponentInChildren<ToolGunOnline>(true);
        gun->gameObject.SetActive(true);
        RunSeconds(0.5);
    }
    void Use(Syringe syringe) {
        {
            auto as = As(shooter);
            gun->SetSyringe(syringe, nullptr);
            gun->OnFireDown();
        }
        RunSeconds(0.6);
    }
    ToolGunOnline& Gun() { return *gun; }

private:
    Ref<ToolGunOnline> gun;
};

TEST(ToolGunOnline, WhatItDoesHappensOnceOnEveryDeviceAlsoOfWhoJoinsLater) {
    const struct {
        Syringe syringe;
        std::function<bool(CombatActorBase&)> works;
        bool forNewcomers = true;
    } cases[] = {
        {Syringe::MaxScale, [](auto& actor) { return std::abs(actor.transform.LocalScale().x - 1.1f) < 1e-3f; }},
        {Syringe::Death, [](auto& actor) { return actor.dead; }},
        // The actor has thawed by the time the newcomer enters.
        {Syringe::Freeze, [](auto& actor) { return actor.freezed; }, false},
        {Syringe::Virus, [](auto& actor) { return actor.virused; }},
        {Syringe::MinScale, [](auto& actor) { return std::abs(actor.transform.LocalScale().x - 0.9f) < 1e-3f; }},
        {Syringe::LavaFreeze, [](auto& actor) { return actor.freezeType == FreezeType::Lava; }, false},
        {Syringe::Levitation, [](auto& actor) { return actor.LevitationActive; }, false},
        {Syringe::Immortal, [](auto& actor) { return actor.health->immortal; }},
        {Syringe::X5, [](auto&) { return FindComponents<CombatActorBase>().size() == 5; }},
    };
    for (const auto& [syringe, works, forNewcomers] : cases) {
        ToolRoom room;
        room.Use(syringe);
        if (syringe == Syringe::X5) room.RunSeconds(1.5);  // the copies appear one by one
        const int newcomer = room.AddPlayer();
        room.Furnish(newcomer);
        for (int player = 0; player < newcomer; ++player) {
            auto as = room.As(player);
            EXPECT_TRUE(works(*room.Actor(player, room.actor))) << NameOf(syringe) << " for " << player;
        }
        room.Join();
        room.RunSeconds(2);
        auto as = room.As(newcomer);
        if (forNewcomers) {
            EXPECT_TRUE(works(*room.Actor(newcomer, room.actor))) << NameOf(syringe) << " later";
        }
    }
}

TEST(ToolGunOnline, FiresOnceInHalfASecondAndIsReadyWhenTakenAgain) {
    ToolRoom room;
    auto as = room.As(0);
    room.Gun().SetSyringe(Syringe::MinScale, nullptr);
    room.Gun().OnFireDown();
    room.Gun().OnFireDown();
    room.Gun().gameObject.SetActive(false);
    room.Gun().gameObject.SetActive(true);
    room.Gun().OnFireDown();
    room.RunSeconds(0.3);
    EXPECT_NEAR(room.Actor(0, room.actor)->transform.LocalScale().x, 0.81f, 1e-3f);
}

TEST(ToolGunOnline, DoesNothingWhenItIsAimedAtTheSky) {
    ToolRoom room;
    {
        auto as = room.As(0);
        TarnwickOnline::bl_PlayerReferences::LocalPlayer()->playerCamera->transform.SetLocalEulerAngles({-90, 0, 0});
    }
    room.Use(Syringe::BlackHole);
    auto as = room.As(0);
    EXPECT_FALSE(FindComponent<BlackHole>(true));
}

TEST(ToolGunOnline, ARefusedSecondEndTakesTheRailAway) {
    ToolRoom room;
    const auto rails = [&] {
        auto as = room.As(0);
        return FindComponents<Rail>(true).size();
    };
    room.Use(Syringe::Rail);
    EXPECT_EQ(rails(), 1u);
    room.Use(Syringe::Rail);
    EXPECT_EQ(rails(), 0u);
    EXPECT_FALSE(room.Gun().currentRail);
}

// An object that the first shot has tied waits for the second one. If that never came, the object could never move
// again.
TEST(ToolGunOnline, WhatIsHalfTiedGoesWithTheBodyOfThePlayer) {
    ToolRoom room;
    room.Use(Syringe::Rail);
    const Ref<InteractableGravyObject> thing(room.Actor(0, room.actor)->interactableGravyObject);
    EXPECT_TRUE(thing->rail);
    {
        auto as = room.As(0);
        Destroy(room.Gun().GetComponentInParent<NetPlayer>(true)->gameObject);
    }
    room.RunSeconds(0.2);
    EXPECT_FALSE(thing->rail);
}

TEST(ToolGunOnline, NeitherRemovesNorResizesTheFightersOfAMatch) {
    ToolRoom room;
    for (int player : {0, 1, 2}) {
        auto as = room.As(player);
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::Shooter5x5;
    }
    for (const Syringe syringe : {Syringe::MinScale, Syringe::MaxScale, Syringe::Remover}) room.Use(syringe);
    for (int player : {0, 1, 2}) {
        auto as = room.As(player);
        const CombatActorBase* fighter = room.Actor(player, room.actor);
        EXPECT_TRUE(fighter && fighter->transform.LocalScale().x == 1) << player;
    }
}

// The player has chosen the mode that kills at once in a room for free play, and then goes to another one.
TEST(ToolGunOnline, KeepsTheChosenModeOnlyWhereItIsOffered) {
    using TarnwickOnline::NetCore;
    for (const auto& [room, kept] : {std::pair(GameMode::KelvaryMod, Syringe::Death),
                                     {GameMode::BuildBattle, Syringe::MaxScale},
                                     {GameMode::Shooter5x5, Syringe::MaxScale},
                                     {GameMode::KillOrDie, Syringe::MaxScale}}) {
        TestWorld world;
        NetCore::ChangeGameType(NetCore::GameStatusType::Online);
        NetCore::LastSelectedRoom().Mode = GameMode::KelvaryMod;
        const auto takeNewGun = []() -> ToolGunOnline& {
            GameObject& object = GameObject::Create("Tool Gun");
            auto& gun = object.AddComponent<ToolGunOnline>();
            gun.ToolGunBase::SetSyringe(Syringe::MaxScale, nullptr);
            gun.Initialitate(object.AddComponent<TarnwickOnline::bl_Gun>());
            return gun;
        };
        takeNewGun().SetSyringe(Syringe::Death, nullptr);
        NetCore::LastSelectedRoom().Mode = room;
        EXPECT_EQ(takeNewGun().syringe, kept) << NameOf(room);
    }
}

TEST(ToolGunOnline, NobodyPutsABlackHoleWhereTheModeHasNone) {
    for (const auto& [mode, holes] : {std::pair(GameMode::KelvaryMod, 1u), {GameMode::RolePlay, 0u}}) {
        ToolRoom room;
        for (int player : {0, 1, 2}) {
            auto as = room.As(player);
            TarnwickOnline::NetCore::LastSelectedRoom().Mode = mode;
        }
        {
            auto as = room.As(2);
            Realtime().InstantiateForRoom("Tools/BlackHole_Online", {30, 0, 0}, Quaternion::Identity);
        }
        room.RunSeconds(1);
        for (int player : {0, 1, 2}) {
            auto as = room.As(player);
            EXPECT_EQ(FindComponents<BlackHole>(true).size(), holes) << player;
        }
    }
}

// --- What others see of it ---

const ResourceMaker<GameObject> armed("Network/ArmedAvatar", [] {
    GameObject& body = GameObject::CreateTemplate("Avatar");
    BuildAvatar(body);
    body.AddComponent<CapsuleCollider>().SetHeight(1.8f);
    body.SetLayerInTree(Layer::Ragdoll);
    return &body;
});

TEST(OnlineGuns, OthersSeeWhatAPlayerHoldsAndHowHeFires) {
    using namespace TarnwickOnline;
    ActorRoom room(2);
    const int avatar = [&] {
        auto as = room.As(0);
        return ViewOf(*Realtime().Instantiate("ArmedAvatar", {0, 1, 0}, {}))->Id();
    }();
    const auto seen = [&]() -> bl_PlayerNetwork& {
        return *Realtime().FindView(avatar)->GetComponent<bl_PlayerNetwork>();
    };
    const auto take = [&](GunType type) {
        auto as = room.As(0);
        NetPlayer::Instance()->ChangeWeapon(int(type));
    };
    const auto heldFor = [&](int player) {
        auto as = room.As(player);
        const bl_NetworkGun* gun = seen().CurrenGun();
        return gun ? gun->LocalGun->WeaponType : GunType::None;
    };
    take(GunType::ToolGun);
    const int newcomer = room.AddPlayer();
    room.Furnish(newcomer);
    room.Join();
    room.RunSeconds(1);
    EXPECT_EQ(heldFor(0), GunType::None) << "he sees his own";
    for (const int player : {1, newcomer}) EXPECT_EQ(heldFor(player), GunType::ToolGun);

    {
        auto as = room.As(0);
        auto& gun = *NetPlayer::Instance()->GetComponentInChildren<ToolGunOnline>(true);
        gun.SetSyringe(Syringe::Heal, nullptr);
        bl_PlayerReferences::LocalPlayer()->playerCamera->transform.SetLocalEulerAngles({60, 0, 0});
        gun.OnFireDown();
    }
    room.RunSeconds(0.1);
    {
        auto as = room.As(1);
        const Transform& beam = seen().CurrenGun()->beam->transform;
        EXPECT_TRUE(beam.gameObject.ActiveSelf());
        EXPECT_NEAR(beam.Forward().y, -std::sin(60 * DegreesToRadians), 0.02f) << "to what was hit";
    }

    take(GunType::WaterHose);
    room.RunSeconds(0.5);
    for (const bool on : {true, false}) {
        {
            auto as = room.As(0);
            auto& hose = GameObject::Create("Hose").AddComponent<WaterGun_Online>();
            on ? hose.OnFireDown() : hose.OnFireUp();
        }
        room.RunSeconds(0.3);
        auto as = room.As(1);
        ASSERT_EQ(heldFor(1), GunType::WaterHose);
        EXPECT_EQ(seen().CurrenGun()->stream->ActiveSelf(), on);
    }
}

TEST(ToolGunOnline, HealsBothButNobodyMoreThanADose) {
    ActorRoom room(2);
    int views[2];
    const auto health = []() -> TarnwickOnline::bl_PlayerHealthManagerBase& { return *NetPlayer::Instance()->Health; };
    for (int player = 0; player < 2; ++player) {
        auto as = room.As(player);
        const float z = player == 0 ? 0 : 6;
        views[player] = ViewOf(*Realtime().Instantiate("ArmedAvatar", {0, 1, z}, {}))->Id();
        health().SetHealth(50, true);
    }
    room.RunSeconds(0.5);
    {
        auto as = room.As(0);
        Realtime().FindView(views[1])->gameObject.SetLayerInTree(Layer::Local);  // as all other players
        auto& gun = *NetPlayer::Instance()->GetComponentInChildren<ToolGunOnline>(true);
        gun.SetSyringe(Syringe::Heal, nullptr);
        gun.gameObject.SetActive(true);
        gun.OnFireDown();
    }
    room.RunSeconds(0.5);
    for (int player = 0; player < 2; ++player) {
        auto as = room.As(player);
        EXPECT_EQ(health().GetHealth(), 60) << player;
    }
    for (const int amount : {1000, -1000}) {  // another device may send any amount
        auto as = room.As(0);
        Realtime().FindView(views[1])->Call("AddHealth", Target::All, amount);
    }
    room.RunSeconds(0.5);
    auto as = room.As(1);
    EXPECT_EQ(health().GetHealth(), 70);
}

TEST(ToolGunOnline, RemovesForAllWhoeverPlacedIt) {
    for (const GameObjectType type : {GameObjectType::CameraMan, GameObjectType::Fridge})
        for (const int shooter : {0, 2}) {
            ToolRoom room(type, shooter);
            {
                auto as = room.As(2);
                ASSERT_TRUE(FindComponent<InteractableGravyObject>(true));
            }
            room.Use(Syringe::Remover);
            room.RunSeconds(1);
            for (int player = 0; player < 3; ++player) {
                auto as = room.As(player);
                EXPECT_FALSE(FindComponent<InteractableGravyObject>(true)) << NameOf(type) << shooter << player;
            }
        }
}

}  // namespace
}  // namespace game
