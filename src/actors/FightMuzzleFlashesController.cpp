#include "actors/FightMuzzleFlashesController.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "catalogue/Catalogue.h"
#include "engine/audio/AudioSource.h"
#include "weapons/MuzzleFlash.h"

namespace game {

MethodTable FightMuzzleFlashesController::Methods() {
    using Bursts = FightMuzzleFlashesController;
    return Component::Methods().With(
        {{"EmitLeft", &Bursts::EmitLeft}, {"EmitRight", &Bursts::EmitRight}, {"EmitBoth", &Bursts::EmitBoth}});
}

static void Burst(const FightMuzzleFlashesController::MuzzleFlashes& hand) {
    if (hand.sound) hand.sound->PlayOneShot(hand.sound->clip);
    if (!hand.muzzleFlash) return;
    hand.muzzleFlash->gameObject.SetActive(true);
    hand.muzzleFlash->Emit();
}

void FightMuzzleFlashesController::EmitFirst(Direction side) {
    const auto hand = std::ranges::find(muzzleFlashes, side, &MuzzleFlashes::side);
    if (hand != muzzleFlashes.end()) Burst(*hand);
}

void FightMuzzleFlashesController::EmitLeft() { EmitFirst(Direction::left); }
void FightMuzzleFlashesController::EmitRight() { EmitFirst(Direction::right); }

void FightMuzzleFlashesController::EmitBoth() {
    for (const MuzzleFlashes& hand : muzzleFlashes) Burst(hand);
}

// Adds engines to the fists of titans.
static const ArchetypePart titans("humanoid", 910, [](GameObjectType, const CatalogueRow& row, GameObject& root) {
    auto* actor = row.body == "body-titan" ? root.GetComponent<CombatActorBase>() : nullptr;
    if (!actor) return;
    const MoveSite site(*actor, root, {});
    auto& bursts = root.AddComponent<FightMuzzleFlashesController>();
    for (const auto& [side, hand] : {std::pair(Direction::left, "left hand"), {Direction::right, "hand"}}) {
        GameObject& flash = site.Plain("fist-burst", site.PointAt(hand), 1);
        flash.SetActive(false);
        AudioSource& bang = site.Sound("bang");
        bang.volume = 0.35f;
        bursts.muzzleFlashes.push_back({side, flash.AddComponent<MuzzleFlash>(), bang});
    }
});

}  // namespace game
