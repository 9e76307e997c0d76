#include "weapons/attachments/WeaponAttachmentManager.h"

#include "engine/base/RandomSource.h"

namespace game::Ombrevo::Kestrune {

namespace {

// Shows the attachment at `index` and hides all others. Returns null, with all hidden, if there is none at this index.
template <class T> T* Select(const std::vector<Ref<T>>& attachments, int index) {
    for (const auto& attachment : attachments)
        if (attachment) attachment->gameObject.SetActive(false);
    if (index < 0 || index >= int(attachments.size()) || !attachments[index]) return nullptr;
    attachments[index]->gameObject.SetActive(true);
    return attachments[index].Get();
}

template <class T> T* Choose(const std::vector<Ref<T>>& attachments, int& index, bool byChance, int first = 0) {
    if (byChance) index = Random().Range(first, int(attachments.size()));
    return Select(attachments, index);
}

}  // namespace

MagazineBehaviour* WeaponAttachmentManager::GetEquippedMagazine() {
    if (!_initialized) SelectAll();
    return magazineBehaviour.Get();
}

void WeaponAttachmentManager::SelectAll() {
    _initialized = true;
    scopeBehaviour = Choose(scopeArray, scopeIndex, scopeIndexRandom, scopeIndexFirst);
    if (!scopeBehaviour && scopeDefaultBehaviour) {
        scopeBehaviour = scopeDefaultBehaviour;
        scopeBehaviour->gameObject.SetActive(scopeDefaultShow);
    }
    muzzleBehaviour = Choose(muzzleArray, muzzleIndex, muzzleIndexRandom);
    laserBehaviour = Choose(laserArray, laserIndex, laserIndexRandom);
    gripBehaviour = Choose(gripArray, gripIndex, gripIndexRandom);
    magazineBehaviour = Choose(magazineArray, magazineIndex, magazineIndexRandom);
}

}  // namespace game::Ombrevo::Kestrune
