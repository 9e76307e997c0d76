#include "weapons/events/StateSounds.h"

#include "engine/base/RandomSource.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/kit/Bootstraper.h"
#include "weapons/kit/GameModeService.h"

namespace game::Ombrevo::Kestrune {

namespace {

WeaponBehaviour* WeaponOf(const CharacterBehaviour* character) {
    return character && character->GetInventory() ? character->GetInventory()->GetEquipped() : nullptr;
}

}  // namespace

void BoltBehaviour::OnEnter(Animator& animator, const AnimatorStateInfo&, int) {
    auto* weapon = WeaponOf(CharacterOf(animator));
    if (weapon && weapon->GetAnimator()) weapon->GetAnimator()->Play("Bolt Action", 0, 0);
}

void PlaySoundBehaviour::OnEnter(Animator&, const AnimatorStateInfo&, int) {
    Bootstraper::Get<IAudioManagerService>().PlayOneShot(clip, settings);
}

void PlaySoundCharacterBehaviour::OnEnter(Animator& animator, const AnimatorStateInfo&, int) {
    const auto* character = CharacterOf(animator);
    const auto* weapon = WeaponOf(character);
    if (!weapon || !weapon->playFireSound || character->IsOutOfPlay()) return;
    Bootstraper::Get<IAudioManagerService>().PlayOneShotDelayed(ChooseClip(*character), audioSettings, delay);
}

AudioClipRef PlaySoundCharacterBehaviour::ChooseClip(const CharacterBehaviour& character) const {
    const auto any = [](const std::vector<AudioClipRef>& clips) {
        return clips.empty() ? nullptr : Random().Pick(clips);
    };
    const WeaponBehaviour& weapon = *WeaponOf(&character);
    switch (soundType) {
        case SoundType::GrenadeThrow: return any(character.GetAudioClipsGrenadeThrow());
        case SoundType::Melee: return any(character.GetAudioClipsMelee());
        case SoundType::Holster: return weapon.GetAudioClipHolster();
        case SoundType::Unholster: return weapon.GetAudioClipUnholster();
        case SoundType::Reload: return weapon.GetAudioClipReload();
        case SoundType::ReloadEmpty: return weapon.GetAudioClipReloadEmpty();
        case SoundType::ReloadOpen: return weapon.GetAudioClipReloadOpen();
        case SoundType::ReloadInsert: return weapon.GetAudioClipReloadInsert();
        case SoundType::ReloadClose: return weapon.GetAudioClipReloadClose();
        case SoundType::Fire: return weapon.GetAudioClipFire();
        case SoundType::FireEmpty: return weapon.GetAudioClipFireEmpty();
        case SoundType::BoltAction: return weapon.GetAudioClipBoltAction();
    }
    return nullptr;
}

}  // namespace game::Ombrevo::Kestrune
