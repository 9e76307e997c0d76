#include <gtest/gtest.h>

#include <algorithm>

#include "actors/Moves.h"
#include "actors/powers/SuperPowerBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/ParticleSystem.h"
#include "game/actors/ActorWorld.h"
#include "game/catalogue/BuilderScene.h"
#include "player/CharacterHealth.h"

// Tests all actors of the catalogue that have a super power.

namespace game {
namespace {

struct Carrier {
    GameObjectType type;
    MoveRow power;

    std::string Name() const { return power.move + " of " + std::string(NameOf(type)); }
    // Whether the power hurts foes, or calls helpers that do. A power without damage may do something else.
    bool Hurts() const {
        return power.damage > 0 || power.kind == "MinionsSuperPower" || power.kind == "HamsterSuperPower";
    }
};

const std::vector<Carrier>& Carriers() {
    static const std::vector<Carrier> all = [] {
        std::vector<Carrier> found;
        const TestWorld world;
        for (const CatalogueChapter& chapter : LoadCatalogue())
            for (const auto& [type, row] : chapter.rows)
                for (const std::string& name : row.moves)
                    if (const MoveRow* move = FindMove(name); move->range == "near" || move->range == "afar")
                        found.push_back({type, *move});
        return found;
    }();
    return all;
}

// One actor for each class of powers.
std::vector<Carrier> OneOfEachKind() {
    std::vector<Carrier> chosen;
    for (const Carrier& each : Carriers())
        if (std::ranges::none_of(chosen, [&](const Carrier& other) { return other.power.kind == each.power.kind; }))
            chosen.push_back(each);
    return chosen;
}

// Leaves the actor only this power, and fists that hurt nobody.
SuperPowerBase& Reduce(CombatActorBase& actor, const Carrier& carrier) {
    std::erase_if(actor.superPowers, [&](const auto& power) { return power->Name() != carrier.power.move; });
    actor.SpecialAttacks.clear();
    actor.damage = 0;
    actor.health->currentHp = actor.health->maxHP = 1e6f;
    return *actor.superPowers.at(0);
}

// The carrier against three foes, which neither hurt nor die. They stand `distance` metres from the carrier, and
// `angle` degrees from where it looks.
class Bout : public ActorWorld {
public:
    Bout(const Carrier& carrier, float distance, float angle = 0, float scale = 1) : carrier(carrier) {
        SetRepeatable(true);
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        actor = Place(carrier.type, {0, 0, 0}, SideOf(carrier.type));
        others = actor->typeOfActor == Allias ? Enemies : Allias;
        RunSeconds(0.7);
        while (actor->transform.LocalScale().y * 1.1f < scale) actor->ChangeScale(true);
        const Vector3 ahead(0, 0, actor->currentSize * scale + distance);
        for (const float aside : {-1.4f, 0.0f, 1.4f})
            foes.emplace_back(AddFoe(Quaternion::Euler(0, angle, 0) * (ahead + Vector3::Right * aside)));
        power = Reduce(*actor, carrier);
        actors = ActorsController::Instance()->CombatActors.size();
        actor->Activate();
    }

    CombatActorBase& AddFoe(Vector3 place) {
        CombatActorBase& foe = Spawn(Person, place, others);
        foe.Activate();
        foe.damage = 0;
        foe.health->currentHp = foe.health->maxHP = 1e6f;
        return foe;
    }
    bool Begins() {
        return RunUntil([&] { return power->active; }, 16);
    }
    bool Ends() {
        return RunUntil([&] { return !power->active; }, 8);
    }
    // Whether a foe was hurt or struck down, or a helper has come.
    bool HasStruck() const {
        return ActorsController::Instance()->CombatActors.size() > actors ||
               std::ranges::any_of(foes, [](const auto& foe) { return !foe || foe->health->currentHp < 1e6f; });
    }
    // Whether the carrier hunts a new foe that comes far away.
    bool FightsOn() {
        for (const auto& foe : foes)
            if (foe) Destroy(foe->gameObject);
        const Vector3 here = actor->transform.Position();
        AddFoe({here.x > 0 ? -14.0f : 14.0f, 0, here.z > 0 ? -6.0f : 6.0f});
        return RunUntil([&] { return actor->isFighting || Vector3::Distance(here, actor->transform.Position()) > 2; },
                        20);
    }

    Ref<CombatActorBase> actor;
    Ref<SuperPowerBase> power;
    std::vector<Ref<CombatActorBase>> foes;

private:
    static TypeOfActor SideOf(GameObjectType type) {
        for (const CatalogueChapter& chapter : LoadCatalogue())
            if (auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type)))
                return original->GetComponent<CombatActorBase>()->typeOfActor;
        return Enemies;
    }

    const Carrier& carrier;
    TypeOfActor others = Allias;
    size_t actors = 0;
};

TEST(Carriers, StrikeWithTheirPowersFromNearAndFarAndFightOn) {
    constexpr std::pair<float, float> places[] = {{4, 0}, {8, 150}, {13, 70}};
    for (size_t i = 0; i < Carriers().size(); ++i) {
        const Carrier& carrier = Carriers()[i];
        auto [distance, angle] = places[i % std::size(places)];
        if (carrier.power.kind == "MachinegunSuperPower") distance = 13;  // machine guns don't fire at near foes
        SCOPED_TRACE(carrier.Name() + " at " + std::to_string(int(distance)) + " m");
        Bout bout(carrier, distance, angle);
        ASSERT_TRUE(bout.Begins());
        EXPECT_TRUE(bout.Ends());
        EXPECT_TRUE(!carrier.Hurts() || bout.RunUntil([&] { return bout.HasStruck(); }, 2)) << "nobody feels it";
        EXPECT_TRUE(bout.FightsOn()) << "it stands there for good";
    }
}

TEST(Carriers, GrownToGiantsStillStrike) {
    for (const Carrier& carrier : OneOfEachKind()) {
        SCOPED_TRACE(carrier.Name());
        Bout bout(carrier, 5, 0, 3);
        EXPECT_TRUE(bout.Begins() && bout.Ends());
        EXPECT_TRUE(!carrier.Hurts() || bout.RunUntil([&] { return bout.HasStruck(); }, 2));
    }
}

// All powers but rockets and lightning hurt the player, and he hears all of them.
TEST(Carriers, FrightenThePlayer) {
    for (const Carrier& carrier : OneOfEachKind()) {
        SCOPED_TRACE(carrier.Name());
        BuilderScene scene;
        Navigation().BuildNow();
        CombatActorBase& actor =
            *scene.Put(carrier.type, scene.player.transform.Position() + Vector3(0, 0, 8)).combatActor;
        actor.targets.ChangeTypeOfActor(Enemies);
        Reduce(actor, carrier);
        const auto& health = *CharacterHealth::Instance();
        actor.Activate();
        const bool spares =
            !carrier.Hurts() || carrier.power.kind == "MissleSuperPower" || carrier.power.kind == "HamsterSuperPower";
        bool heard = carrier.power.sound.empty(), hurt = spares;
        scene.RunUntil(
            [&] {
                for (const AudioSource* source : actor.GetComponentsInChildren<AudioSource>())
                    heard |= source->IsPlaying() && source->clip->name == carrier.power.sound;
                hurt |= health.health < health.maxHealth;
                return heard && hurt;
            },
            12);
        EXPECT_TRUE(heard);
        EXPECT_TRUE(hurt);
    }
}

// Something that may happen to an actor while it uses its power, and how that ends.
struct Mishap {
    const char* name;
    void (*begin)(Bout& bout);
    void (*end)(CombatActorBase& actor) = nullptr;
};

const Mishap mishaps[] = {
    {"ice",
     [](Bout& bout) {
         for (const auto& foe : bout.foes) foe->Deactivate();  // at the slightest touch the frozen actor would break
         bout.actor->FreezeIce();
     },
     [](CombatActorBase& actor) { actor.UnFreeze(); }},
    {"fire", [](Bout& bout) { bout.actor->fire.SetOnFire(2, 0); }},
    {"current", [](Bout& bout) { bout.actor->SetAnimatorTrigger("Electric"); },
     [](CombatActorBase& actor) { actor.SetAnimatorTrigger("Idle"); }},
    {"a push", [](Bout& bout) { bout.actor->interactableGravyObject->Push(Vector3(0, 0.5f, 1), 1); },
     [](CombatActorBase& actor) { actor.Activate(); }},
    {"the gravity gun", [](Bout& bout) { bout.actor->interactableGravyObject->Attach(true); },
     [](CombatActorBase& actor) { actor.interactableGravyObject->Throw(); }},
    {"a rider", [](Bout& bout) { bout.actor->ride.Posses(); }, [](CombatActorBase& actor) { actor.ride.PlayerExit(); }},
    {"a blink", [](Bout& bout) { bout.actor->gameObject.SetActive(false); },
     [](CombatActorBase& actor) { actor.gameObject.SetActive(true); }},
    {"the loss of all foes",
     [](Bout& bout) {
         for (const auto& foe : bout.foes) Destroy(foe->gameObject);
         bout.foes.clear();
     }},
};

TEST(Carriers, GetOverWhateverHappensInTheAct) {
    size_t next = 0;
    for (const Carrier& carrier : OneOfEachKind())
        for (int i = 0; i < 3; ++i) {
            const Mishap& mishap = mishaps[next++ % std::size(mishaps)];
            SCOPED_TRACE(carrier.Name() + " and " + mishap.name);
            Bout bout(carrier, 5);
            ASSERT_TRUE(bout.Begins());
            bout.RunSeconds(0.2);
            mishap.begin(bout);
            bout.RunSeconds(1);
            if (mishap.end) mishap.end(*bout.actor);
            EXPECT_TRUE(bout.Ends());
            EXPECT_TRUE(bout.FightsOn());
        }
}

TEST(Carriers, LeaveNothingInTheAirWhenTheyAreRemoved) {
    for (const GameObjectType type : {GameObjectType::ToiletScientist, GameObjectType::Dinomegazord}) {
        SCOPED_TRACE(NameOf(type));
        const auto carrier = std::ranges::find(Carriers(), type, &Carrier::type);
        Bout bout(*carrier, 13);
        for (const auto& foe : bout.foes) foe->transform.SetPosition(foe->transform.Position() + Vector3::Right * 20);
        const auto effects = [] { return FindComponents<ParticleSystem>(true).size(); };
        const size_t own = bout.actor->GetComponentsInChildren<ParticleSystem>(true).size(), before = effects();
        ASSERT_TRUE(bout.Begins() && bout.Ends());
        Destroy(bout.actor->gameObject);
        bout.RunRealSeconds(14);
        EXPECT_EQ(effects(), before - own);
    }
}

}  // namespace
}  // namespace game
