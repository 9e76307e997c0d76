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
    // Raised for this device's player, with the number of the new gun.
    static inline Static<Event<int>> OnChangedWeapon;

    std::vector<Ref<bl_Gun>> AllGuns;  // indexed by their ids; some places are empty
    Ref<bl_Gun> CurrentGun;
    int DefaultWeaponID = 1;  // id of the gun that counts as the player's own; a skin of the rifle changes it
    float SwichTime = 0.25f;  // seconds until the next gun comes
    bool CanSwich = true;

    // Place in AllGuns of the gun in the player's hands; -1 for none.
    int CurrentIndex() const {
        const auto held = std::ranges::find(AllGuns, CurrentGun);
        return CurrentGun && held != AllGuns.end() ? int(held - AllGuns.begin()) : -1;
    }
    int GetCurrentGunID() const { return CurrentGun ? CurrentGun->GunID : -1; }
    bl_Gun* GetGunOnListById(int id) const {
        const auto found = std::ranges::find_if(AllGuns, [id](const auto& gun) { return gun && gun->GunID == id; });
        return found == AllGuns.end() ? nullptr : found->Get();
    }

    void ChangeTo(int index);         // does nothing if there is no gun; of several calls the last one counts
    void ChangeToInstant(int index);  // changes without the movement of the arms
    // Empties the player's hands until ReleaseWeapons is called.
    void BlockAllWeapons();
    void ReleaseWeapons(bool takeFirst);
    // Drops the gun from the player's hands. Anybody may take it.
    void ThrowCurrent(bool AutoDestroy, Vector3 throwPosition);
    // Sets the weapon that the player has chosen for his offline arms.
    void SetDefaultWeapon(Ombrevo::Kestrune::WeaponType weapon);
    bool HasAWeaponActive() const;  // a gun is seen in the hands, not only chosen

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
    float aimed = 0;  // 1: the gun is at the eye; 0: it is held as usual
};

}  // namespace game::TarnwickOnline
