#pragma once

#include <string>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/LineRenderer.h"
#include "support/TestWorld.h"

namespace game {

constexpr auto Person = GameObjectType::CameraMan;  // an actor without anything special
constexpr auto Enemies = TypeOfActor::Enemies, Allias = TypeOfActor::Allias, Animals = TypeOfActor::Animals,
               Monsters = TypeOfActor::Monsters, Parasite = TypeOfActor::Parasite, Vorlims = TypeOfActor::Vorlims;

// Level ground with a register of actors. Actors come from the catalogue, as in the game.
class ActorWorld : public TestWorld {
public:
    ActorWorld() {
        SetUpCollisionLayers();
        AddBox({0, -0.5f, 0}, {80, 1, 80});
        GameObject::Create("ActorsController").AddComponent<ActorsController>([](ActorsController& list) {
            list.enemiesTypes = EnemiesTypes::Standard();
        });
    }

    // Adds a box that stands still. Only before the first actor is placed, as actors find their ways by then.
    GameObject& AddBox(Vector3 center, Vector3 size) {
        GameObject& box = GameObject::Create("Box");
        box.GetTransform().SetPosition(center);
        box.AddComponent<BoxCollider>().SetSize(size);
        return box;
    }

    // Places an actor and waits until it is started and registered. It does nothing yet.
    CombatActorBase& Spawn(GameObjectType type, Vector3 position, TypeOfActor side) {
        CombatActorBase& actor = Place(type, position, side);
        RunSeconds(0.6);
        return actor;
    }
    CombatActorBase& Place(GameObjectType type, Vector3 position, TypeOfActor side) {
        if (!Navigation().IsBuilt()) Navigation().BuildNow();
        const GameObject* original = nullptr;
        for (const CatalogueChapter& chapter : LoadCatalogue())
            if (!original) original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
        const Pose pose{position, {}};
        GameObject& made = Instantiate(*original, nullptr, &pose, [&](GameObject& copy) {
            copy.GetComponent<CombatActorBase>()->typeOfActor = side;
        });
        return *made.GetComponent<CombatActorBase>();
    }
};

// Returns what can still be seen or heard of the actor's attack, as text; "nothing" when it is over.
inline std::string LeftOfAttack(const CombatActorBase& actor) {
    for (const LineRenderer* beam : actor.GetComponentsInChildren<LineRenderer>())
        if (beam->Enabled()) return "a beam of " + beam->transform.Parent()->Name();
    for (const AudioSource* sound : actor.GetComponentsInChildren<AudioSource>())
        if (sound->loop && sound->IsPlaying() && sound->volume > 0.01f) return "a sound of " + sound->Name();
    for (const Animator* legs : actor.GetComponentsInChildren<Animator>())
        if (actor.freezed && legs->Enabled()) return "a step of " + legs->Name();
    return "nothing";
}

}  // namespace game
