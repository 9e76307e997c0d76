/*
 * Copies the sprites of the equipped weapon and its attachments into images every frame, so a
 * changed attachment needs no notification. Without a weapon or an attachment manager, the images
 * keep their last sprites.
 */
#include "weapons/hud/ImageWeapon.h"

#include "weapons/WeaponBehaviour.h"
#include "weapons/attachments/WeaponAttachmentManager.h"

namespace game::Ombrevo::Kestrune {

// A missing attachment and one without a sprite end the same way: the image is switched off
// instead of being drawn empty.
template <class T> static void Show(const Ref<Image>& image, const T* attachment) {
    if (!image) return;
    image->sprite = attachment ? attachment->GetSprite() : nullptr;
    image->SetEnabled(image->sprite != nullptr);
}

void ImageWeapon::Tick() {
    for (Image* image : GetComponents<Image>()) image->color = imageColor;
    auto* attachments = equippedWeaponBehaviour ? equippedWeaponBehaviour->GetAttachmentManager() : nullptr;
    if (!attachments) return;
    if (imageWeaponBody) imageWeaponBody->sprite = equippedWeaponBehaviour->GetSpriteBody();
    const ScopeBehaviour *usual = attachments->GetEquippedScopeDefault(), *scope = attachments->GetEquippedScope();
    Show(imageWeaponScopeDefault, usual);
    // If the equipped scope is the default one, the image above already shows it, so this one is
    // cleared.
    Show(imageWeaponScope, scope == usual ? nullptr : scope);
    Show(imageWeaponMagazine, attachments->GetEquippedMagazine());
    Show(imageWeaponLaser, attachments->GetEquippedLaser());
    Show(imageWeaponGrip, attachments->GetEquippedGrip());
    Show(imageWeaponMuzzle, attachments->GetEquippedMuzzle());
}

}  // namespace game::Ombrevo::Kestrune
