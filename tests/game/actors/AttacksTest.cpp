#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "actors/Moves.h"
#include "actors/attacks/SpecialAttack.h"
#include "actors/attacks/SpecialEffect.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/render/Renderer.h"
#include "game/actors/ActorWorld.h"

namespace game {
namespace {

using SpecialAttacks::SpecialAttack;
using SpecialAttacks::SpecialEffect;

struct Attacker {
    GameObjectType type;
    TypeOfActor side;  // the side that the type has at first
    MoveRow move;
};

// All types that have special attacks, once for each attack.
std::vector<Attacker> Attackers() {
    const TestWorld world;
    std::vector<Attacker> carriers;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, row] : chapter.rows)
            for (const std::string& name : row.moves) {
                const auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
                for (const SpecialAttack* attack : original->GetComponentsInChildren<SpecialAttack>(true))
                    if (attack->Name() == name)
                        carriers.push_back(
                            {type, original->GetComponent<CombatActorBase>()->typeOfActor, *FindMove(name)});
            }
    return carriers;
}

// An actor with its special attack as the only power, and a foe that comes to it, hurts nobody and hardly dies.
struct AttackDuel {
    ActorWorld world;
    const MoveRow move;
    const TypeOfActor other;
    Ref<CombatActorBase> actor, foe;
    Ref<SpecialAttack> attack;

    explicit AttackDuel(const Attacker& carrier)
        : move(carrier.move), other(carrier.side == Allias ? Enemies : Allias) {
        world.SetRepeatable(true);
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        actor = world.Place(carrier.type, {0, 0, -8}, carrier.side);
        AddFoe({0, 0, 5});
        actor->superPowers.clear();
        attack = *std::ranges::find_if(actor->SpecialAttacks, [&](auto& each) { return each->Name() == move.move; });
        actor->Activate();
    }

    void AddFoe(Vector3 place) {
        foe = world.Spawn(Person, place, other);
        foe->health->currentHp = 1e6f;
        foe->damage = 0;
        foe->Activate();
    }
    bool Hurts(double seconds) {
        const float before = foe->health->currentHp;
        return world.RunUntil([&] { return foe->health->currentHp < before; }, seconds);
    }
    // Whether any part of the attack is seen on the actor.
    bool IsSeen() const {
        const auto belongs = [&](const std::string& name) {
            return name == "Beam" || name == move.strike || name == move.effect;
        };
        return std::ranges::any_of(actor->GetComponentsInChildren<Renderer>(), [&](const Renderer* each) {
            return belongs(each->Name()) || belongs(each->transform.Parent()->Name());
        });
    }
};

TEST(SpecialAttacks, AllWhoHaveThemStrikeAndFightOn) {
    for (const Attacker& carrier : Attackers()) {
        SCOPED_TRACE(carrier.move.move + " of " + std::string(NameOf(carrier.type)));
        AttackDuel duel(carrier);
        if (carrier.move.range == "OnDeath") {
            duel.world.RunSeconds(4);
            duel.actor->Die();
            EXPECT_TRUE(duel.Hurts(1));
            continue;
        }
        ASSERT_TRUE(duel.world.RunUntil([&] { return duel.attack->IsPlaying; }, 20));
        const float fists = std::exchange(duel.actor->damage, 0), health = duel.foe->health->currentHp;
        const float speed = carrier.move.range == "Moving" ? duel.actor->meshAgent->speed : 0;
        EXPECT_TRUE(duel.world.RunUntil(
            [&] {
                return duel.foe->health->currentHp < health || !duel.actor->gameObject.ActiveInHierarchy() ||
                       (speed > 0 && duel.IsSeen() && duel.actor->isFighting);
            },
            5))
            << "it does nothing";
        EXPECT_TRUE(duel.world.RunUntil([&] { return !duel.attack->IsPlaying; }, 10)) << "it never ends";
        const auto isFree = [](const SpecialEffect* effect) { return !effect->transform.Parent(); };
        EXPECT_LE(std::ranges::count_if(FindComponents<SpecialEffect>(), isFree), 1) << "it strikes twice";
        if (speed > 0) {
            EXPECT_LT(duel.actor->meshAgent->speed, speed) << "it runs on as fast";
        }
        duel.actor->damage = fists;
        EXPECT_TRUE(duel.Hurts(12)) << "he fights no more";
    }
}

TEST(SpecialAttacks, AlsoStrikeInSlowMotion) {
    std::set<std::string> played;  // one attack of each kind
    for (const Attacker& carrier : Attackers()) {
        const bool strikesByItself = carrier.move.range != "OnDeath" && carrier.move.range != "Moving";
        if (!strikesByItself || !played.insert(carrier.move.kind).second) continue;
        SCOPED_TRACE(carrier.move.move);
        AttackDuel duel(carrier);
        Time().SetScale(0.1f);
        Time().SetPhysicsStep(0.002f);
        duel.actor->damage = 0;
        const float health = duel.foe->health->currentHp;
        EXPECT_TRUE(duel.world.RunUntil(
            [&] { return duel.foe->health->currentHp < health || !duel.actor->gameObject.ActiveInHierarchy(); }, 150));
        EXPECT_TRUE(duel.world.RunUntil([&] { return !duel.attack->IsPlaying; }, 60)) << "it never ends";
    }
}

TEST(SpecialAttacks, EndWhenSomethingTakesHoldOfTheirActor) {
    using Step = void (*)(AttackDuel & duel);
    struct Case {
        const char* name;
        Step begins, ends;
    };
    const Step nothing = [](AttackDuel&) {};
    const Case cases[] = {
        {"ice",
         [](AttackDuel& duel) {
             duel.foe->gameObject.SetActive(false);  // the foe's blows would break the ice
             duel.actor->Freeze(FreezeType::Ice);
         },
         [](AttackDuel& duel) {
             duel.foe->gameObject.SetActive(true);
             duel.actor->UnFreeze();
         }},
        {"a push",
         [](AttackDuel& duel) {
             duel.actor->interactableGravyObject->Push({0, 0.5f, -1}, 20);
         },
         nothing},
        {"the gravity gun", [](AttackDuel& duel) { duel.actor->interactableGravyObject->SetHolded(true); },
         [](AttackDuel& duel) { duel.actor->interactableGravyObject->Throw(); }},
        {"death", [](AttackDuel& duel) { duel.actor->Die(); },
         [](AttackDuel& duel) { duel.actor->ToolGunResurrect(); }},
        {"nobody left", [](AttackDuel& duel) { Destroy(duel.foe->gameObject); },
         [](AttackDuel& duel) {
             duel.AddFoe({5, 0, 5});
         }},
    };
    std::set<std::string> kinds;
    for (const Attacker& carrier : Attackers()) {
        if (carrier.side == Vorlims || carrier.move.range == "OnDeath" || !kinds.insert(carrier.move.kind).second)
            continue;
        for (const Case& c : cases) {
            SCOPED_TRACE(carrier.move.move + " and " + c.name);
            AttackDuel duel(carrier);
            ASSERT_TRUE(duel.world.RunUntil([&] { return duel.attack->IsPlaying; }, 20));
            duel.world.RunSeconds(0.3);
            c.begins(duel);
            duel.world.RunSeconds(0.2);
            // Without a foe, an attack on everything around the actor goes on.
            if (duel.foe || carrier.move.range != "Melee") {
                EXPECT_FALSE(duel.IsSeen());
            }
            duel.world.RunSeconds(2.5);
            c.ends(duel);
            EXPECT_TRUE(duel.Hurts(30)) << "he fights no more";
        }
    }
    EXPECT_GE(kinds.size(), 8u);
}

}  // namespace
}  // namespace game
