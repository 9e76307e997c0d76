#include "actors/BehaviourDecor.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "engine/anim/HumanBones.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/render/Model.h"

namespace game {

static GameObject& AddHolder(Transform& parent, const char* name, const char* model, Vector3 place, float size) {
    GameObject& holder = GameObject::Create(name, &parent);
    holder.GetTransform().SetLocalPosition(place);
    BuildModel(model, holder, {.colors = {}, .scale = size, .colliders = false});
    holder.SetActive(false);
    return holder;
}

void AddAngelDecor(CombatActorBase& actor) {
    const float height = actor.currentHeight / std::max(actor.transform.LossyScale().y, 0.01f), size = height / 1.9f;
    Transform* chest = actor.transform.FindChildByName(Info(HumanBone::Chest).name);
    Transform* head = actor.transform.FindChildByName(Info(HumanBone::Head).name);
    if (actor.hasHumanoidSkeleton && chest && head) {
        AddHolder(*chest, "WingsHolder", "angel-wings", Vector3(0, 0.12f, -0.22f) * size, size * 1.25f);
        AddHolder(*head, "NimbusHolder", "angel-halo", Vector3(0, 0.72f, 0) * size, size);
        return;
    }
    Transform* body = actor.transform.Find("Body");
    Transform& parent = body ? *body : actor.transform;
    AddHolder(parent, "WingsHolder", "angel-wings", {0, height * 0.6f, -actor.girth * 0.6f}, size * 1.25f);
    AddHolder(parent, "NimbusHolder", "angel-halo", {0, height + 0.2f * size, 0}, size);
}

GameObject& AddLonerFlag(CombatActorBase& actor) {
    const float height = actor.currentHeight / std::max(actor.transform.LossyScale().y, 0.01f), size = height / 1.9f;
    Transform* chest = actor.transform.FindChildByName(Info(HumanBone::Chest).name);
    if (actor.hasHumanoidSkeleton && chest)
        return AddHolder(*chest, "FlagHolder", "loner-flag", Vector3(0, -0.1f, -0.28f) * size, size);
    Transform* body = actor.transform.Find("Body");
    return AddHolder(body ? *body : actor.transform, "FlagHolder", "loner-flag",
                     {0, height * 0.5f, -actor.girth * 0.6f}, size);
}

static const ResourceMaker<GameObject> music("Prefabs/Characters/AngelMusic", [] {
    GameObject& object = GameObject::CreateTemplate("AngelMusic");
    AddPlacedSound(object, {.clip = MakeSound("music", 11),
                            .playOnWake = false,
                            .loop = true,
                            .volume = 0.4f,
                            .minDistance = 2,
                            .maxDistance = 25});
    return &object;
});

}  // namespace game
