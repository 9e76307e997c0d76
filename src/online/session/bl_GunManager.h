#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "online/session/bl_Gun.h"

namespace game::TarnwickOnline {

// The guns of a player in a room. He holds one of them.
class bl_GunManager : public Component {
public:
    static inline Static<Event<int>> OnChangedWeapon;  // the own player's; the number of the new one

    std::vector<Ref<bl_Gun>> AllGuns;
    Ref<bl_Gun> CurrentGun;

    // The place of the gun in his hands; -1 for none.
    int CurrentIndex() const {
        const auto held = std::ranges::find(AllGuns, CurrentGun);
        return CurrentGun && held != AllGuns.end() ? int(held - AllGuns.begin()) : -1;
    }
    void ChangeTo(int index) {
        if (index < 0 || index >= int(AllGuns.size()) || !AllGuns[index]) return;
        if (CurrentGun) CurrentGun->gameObject.SetActive(false);
        CurrentGun = AllGuns[index];
        CurrentGun->gameObject.SetActive(true);
        OnChangedWeapon->Raise(index);
    }
};

}  // namespace game::TarnwickOnline
