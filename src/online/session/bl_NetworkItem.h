#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/base/Value.h"

namespace game::TarnwickOnline {

// An item that all devices of a room know by the same name, so that it can go and come back for all: a medical kit, a
// box of ammunition. Items that come with a map are named by its maker, others get a name when they appear.
class bl_NetworkItem : public Component {
public:
    // Players who may change the item for all.
    enum class ItemAuthority { All, CreatorOnly, MasterClientOnly };

    ItemAuthority itemAuthority = ItemAuthority::All;
    bool isSceneItem = true;
    bool isInitializated = false;  // all devices have the item already, as they have those of a map
    int OwnerActorID = 0;          // number of the player who made it appear
    std::string ItemName;

    // The next two functions do nothing if this device's player may not change the item.
    void DestroySync();
    void SetActiveSync(bool active);
    bool MayChange(int player) const;

    void OnNetworkInstance(const std::string& name, int creator);
    void Start() override;

private:
    void Announce();
};

}  // namespace game::TarnwickOnline
