#include "online/session/SkinsSyncManager.h"

#include "core/ModeRules.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "online/session/NetPlayer.h"
#include "player/MainUIManager.h"

namespace game {

MethodTable SkinsSyncManager::Methods() {
    return Component::Methods().With({{"RPC_SyncSkin", &SkinsSyncManager::RPC_SyncSkin, Caller::Creator}});
}

void SkinsSyncManager::Wake() {
    for (LoadSkinPresetBase* loader : GetComponentsInChildren<LoadSkinPresetBase>(true))
        skinLoaders.emplace_back(loader);
}

// The avatars of other players wait until they are told their skins.
void SkinsSyncManager::Start() {
    if (!isMine()) return;
    if (const auto saved = SavedSkinsPreset::LoadAll()) return Apply(*saved);
    Log::Warning("Skins file doesn't exist");
    if (const auto hud = MainUIManager::Instance(); hud && hud->superPowerButton)
        hud->superPowerButton->gameObject.SetActive(false);
}

void SkinsSyncManager::ReloadSkins() {
    const auto saved = SavedSkinsPreset::LoadAll();
    if (saved && isMine()) Apply(*saved);
}

void SkinsSyncManager::Apply(const std::vector<SavedSkinsPreset>& saved) {
    for (const Category category : {Category::Skins, Category::Weapon, Category::Physgun, Category::Crowbar}) {
        // The player wears the uniform of his role.
        if (category == Category::Skins && ModeRules::Current().HasRoles()) continue;
        if (const auto number = SavedSkinsPreset::Find(saved, category))
            Tell(category, *number);
        else
            Log::Warning("There's no preset for: " + std::string(NameOf(category)));
    }
}

void SkinsSyncManager::LoadRpSkins() {
    if (const RolesConfig::Role* role = isMine() ? NetPlayer::OwnRole() : nullptr) Tell(Category::Skins, role->skinId);
}

// Players who join later get the last one of each category.
void SkinsSyncManager::Tell(Category category, int number) {
    View().Call(&SkinsSyncManager::RPC_SyncSkin, Target::All.LatestOnly(std::string(NameOf(category))), category,
                number, View().Id());
}

void SkinsSyncManager::RPC_SyncSkin(Category category, int number, int playerId) {
    for (const Ref<LoadSkinPresetBase>& loader : skinLoaders) {
        if (!loader || loader->categoryType != category) continue;
        loader->SkinNumber = number;
        loader->SetSkin(number, playerId);
    }
}

}  // namespace game
