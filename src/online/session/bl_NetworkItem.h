#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/base/Value.h"

namespace game::TarnwickOnline {

// A thing that all devices of a room know by one name, so that it can go and come back for all: a medical kit, a box of
// ammunition. Those of a map have their names from its maker; others get one when they appear.
class bl_NetworkItem : public Component {
public:
    // Which player may change the item for all.
    enum class ItemAuthority { All, CreatorOnly, MasterClientOnly };

    ItemAuthority itemAuthority = ItemAuthority::All;
    bool isSceneItem = true;
    bool isInitializated = false;  // all devices have it already, as what stands on a map
    int OwnerActorID = 0;          // the player who made it appear
    std::string ItemName;

    // Both do nothing when the own player may not.
    void DestroySync();
    void SetActiveSync(bool active);
    bool MayChange(int player) const;

    void OnNetworkInstance(const std::string& name, int creator);
    void Start() override;

private:
    void Announce();
};

}  // namespace game::TarnwickOnline
