#include "world/OnSpawnFX.h"

#include <algorithm>

#include "actors/Moves.h"
#include "catalogue/Catalogue.h"
#include "engine/audio/SoundMaker.h"
#include "engine/render/ParticleEffect.h"
#include "world/SFX_AutoDisable.h"

namespace game {

void OnSpawnFX::Show() {
    gameObject.SetActive(true);
    if (auto* burst = GetComponent<ParticleSystem>()) burst->Play();
    for (Transform* sound : transform.Children()) sound->gameObject.SetActive(true);
}

void OnSpawnFX::Hide() { gameObject.SetActive(false); }

namespace {

// Only actors whom others can call for help have the burst.
void AddBurst(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    const bool called =
        std::ranges::any_of(LoadMoves(), [&](const MoveRow& move) { return std::ranges::count(move.calls, row.type); });
    if (!called) return;
    GameObject& burst = root.AddChild("Spawn FX");
    burst.SetActive(false);
    BuildEffect("spawn", burst);
    burst.AddComponent<OnSpawnFX>();
    GameObject& sound = burst.AddChild("Sound");
    AddPlacedSound(sound, {.clip = MakeSound("thud", unsigned(type)), .minDistance = 4});
    sound.AddComponent<SFX_AutoDisable>();
}
const ArchetypePart bursts("*", 900, AddBurst);

}  // namespace

}  // namespace game
