#pragma once

#include <vector>

#include "economy/skins/LoadSkinPresetBase.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game {

// Tells the other players which skins a player has chosen.
class SkinsSyncManager : public TarnwickOnline::bl_RealtimeHelper {
public:
    void ReloadSkins();  // call it when the player has chosen other skins
    void LoadRpSkins();  // puts on the uniform of the player's role

    void Wake() override;
    void Start() override;

    static MethodTable Methods();

private:
    using Category = SkinsSelectionConfig::SkinCategoryTypes;

    void Apply(const std::vector<SavedSkinsPreset>& saved);
    void Tell(Category category, int number);
    void RPC_SyncSkin(Category category, int number, int playerId);

    std::vector<Ref<LoadSkinPresetBase>> skinLoaders;  // of everything that the player wears and holds
};

}  // namespace game
