#include "world/FireVfx.h"

#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/ParticleEffect.h"
#include "world/Steam.h"

namespace game {

void FireVfx::PutOutFire() {
    if (!canPutOutFire) return;
    hp -= 10;
    TurnToSteam(gameObject, steamFx);
}

namespace {

GameObject* MakeCampFire() {
    GameObject& fire = GameObject::CreateTemplate("CampFire");
    fire.SetLayer(Layer::FireField);
    auto& reach = fire.AddComponent<SphereCollider>();
    reach.SetRadius(0.5f);
    reach.SetTrigger(true);
    GameObject& steam = fire.AddChild("Steam");
    steam.SetActive(false);
    BuildEffect("steam", steam);
    BuildEffect("fire", fire);
    fire.AddComponent<FireVfx>();
    AddPlacedSound(fire, {.clip = MakeSound("fire", 3), .loop = true, .volume = 0.4f, .maxDistance = 18});
    return &fire;
}

const ResourceMaker<GameObject> campFire("Prefabs/World/CampFire", MakeCampFire);

}  // namespace

}  // namespace game
