#pragma once

#include <vector>

#include "economy/skins/LoadSkinPresetBase.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game {

// Shows each player to the others as he has chosen to look.
class SkinsSyncManager : public TarnwickOnline::bl_RealtimeHelper {
public:
    void ReloadSkins();  // he has chosen others
    void LoadRpSkins();  // the uniform of his role

    void Wake() override;
    void Start() override;

    static MethodTable Methods();

private:
    using Category = SkinsSelectionConfig::SkinCategoryTypes;

    void Apply(const std::vector<SavedSkinsPreset>& saved);
    void Tell(Category category, int number);
    void RPC_SyncSkin(Category category, int number, int playerId);

    std::vector<Ref<LoadSkinPresetBase>> skinLoaders;  // of all that he wears and holds
};

}  // namespace game
