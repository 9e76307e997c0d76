#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "online/session/bl_Gun.h"
#include "weapons/WeaponType.h"

namespace game::TarnwickOnline {

// The guns of a player in a room. He holds one of them.
class bl_GunManager : public Component {
public:
    static inline Static<Event<int>> OnChangedWeapon;  // the own player's; the number of the new one

    std::vector<Ref<bl_Gun>> AllGuns;  // by their ids; some places are empty
    Ref<bl_Gun> CurrentGun;
    int DefaultWeaponID = 1;  // a skin changes it
    float SwichTime = 0.25f;  // seconds until the next gun comes
    bool CanSwich = true;

    // The place of the gun in his hands; -1 for none.
    int CurrentIndex() const {
        const auto held = std::ranges::find(AllGuns, CurrentGun);
        return CurrentGun && held != AllGuns.end() ? int(held - AllGuns.begin()) : -1;
    }
    int GetCurrentGunID() const { return CurrentGun ? CurrentGun->GunID : -1; }
    bl_Gun* GetGunOnListById(int id) const {
        const auto found = std::ranges::find_if(AllGuns, [id](const auto& gun) { return gun && gun->GunID == id; });
        return found == AllGuns.end() ? nullptr : found->Get();
    }

    void ChangeTo(int index);         // a place without a gun changes nothing; of several the last one counts
    void ChangeToInstant(int index);  // without the movement
    // His hands are empty until they are released.
    void BlockAllWeapons();
    void ReleaseWeapons(bool takeFirst);
    // The gun falls to the ground for whoever comes.
    void ThrowCurrent(bool AutoDestroy, Vector3 throwPosition);
    void SetDefaultWeapon(Ombrevo::Kestrune::WeaponType weapon);  // as he has chosen it for his offline arms
    bool HasAWeaponActive() const;                                // to be seen, not only chosen

    void Wake() override;
    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override;

private:
    Routine ChangeGun();
    void TakeWeapon(bl_Gun& gun);
    void HoldBeforeEyes(const bl_Gun& gun) const;
    void HideAllBut(const bl_Gun* gun);
    void PickUpGun(const GunPickUpData& found);
    void PickUpAmmo(int bullets, int projectiles, int gun, bool& used);
    bool IsOwn() const;

    RoutineHandle change;
    bool blocked = false;
    float aimed = 0;  // 1: it is at the eye
};

}  // namespace game::TarnwickOnline
