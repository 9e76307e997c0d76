#include "weapons/ToolGunOnline.h"

#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "core/Layers.h"
#include "engine/physics/CapsuleCollider.h"
#include "game/actors/ActorRoom.h"
#include "game/player/Avatar.h"
#include "modes/ModeRules.h"

namespace game {
namespace {

// Players of one room; the first has a tool gun and stands before an actor.
class ToolRoom : public ActorRoom {
public:
    int actor;

    explicit ToolRoom(GameObjectType type = GameObjectType::CameraMan)
        : ActorRoom(3), actor(Spawn(1, type, {0, 0, 4})) {
        auto as = As(0);
        NetPlayer& player = BuildAvatar(GameObject::Create("Avatar"));
        player.transform.SetPosition({0, 1, 0});
        gun = player.GetComponentInChildren<ToolGunOnline>(true);
        gun->gameObject.SetActive(true);
        RunSeconds(0.5);
    }
    void Use(Syringe syringe) {
        {
            auto as = As(0);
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
        {Syringe::Freeze, [](auto& actor) { return actor.freezed; }, false},  // it has thawed meanwhile
        {Syringe::Virus, [](auto& actor) { return actor.virused; }},
    };
    for (const auto& [syringe, works, forNewcomers] : cases) {
        ToolRoom room;
        room.Use(syringe);
        const int newcomer = room.AddPlayer();
        room.Furnish(newcomer);
        for (int player = 0; player < newcomer; ++player) {
            auto as = room.As(player);
            EXPECT_TRUE(works(*room.Actor(player, room.actor))) << NameOf(syringe) << " for " << player;
        }
        room.Join();
        room.RunSeconds(2);
        auto as = room.As(newcomer);
        if (forNewcomers) EXPECT_TRUE(works(*room.Actor(newcomer, room.actor))) << NameOf(syringe) << " later";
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

TEST(ToolGunOnline, RemovesForAllAndOnlyOnce) {
    ToolRoom room;
    room.Use(Syringe::Remover);
    room.RunSeconds(1);
    for (int player = 0; player < 3; ++player) EXPECT_FALSE(room.Actor(player, room.actor)) << player;
}

}  // namespace
}  // namespace game
