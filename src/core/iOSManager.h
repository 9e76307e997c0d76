#pragma once

#include <string_view>

#include "engine/base/GameObject.h"
#include "engine/base/Static.h"

namespace game {

// What differs in the edition for the other kind of phone.
class iOSManager {
public:
    // Whether this is that edition. Fixed for the whole run.
    static bool IsIOS() { return *isIOS; }
    static void SetIsIOS(bool on) { isIOS = on; }

    // The home screen of the main menu, below the parent.
    static GameObject* CreateMenu(Transform* parent);
    // A template by its name: "Menu", "BigCityMission"; null when there is none.
    static GameObject* GetResource(std::string_view type);

private:
    static inline Static<bool> isIOS{false};
};

}  // namespace game
