#include "modes/party/MergeMachineDataHandler.h"

#include <algorithm>

namespace game {

MergeMachineDataHandler::MergeMachineDataHandler() {
    bool isNew = false;
    MergeMachinePersistentData =
        _persistentDataService.LoadData<game::MergeMachinePersistentData>(MergeDataPath, isNew);
}

const MergeRecipe* MergeMachineDataHandler::Find(std::string_view recipeId) const {
    const auto& all = MergeMachinePersistentData.RecipesProgress;
    const auto found = std::ranges::find(all, recipeId, &MergeRecipe::Id);
    return found == all.end() ? nullptr : &*found;
}

bool MergeMachineDataHandler::HasUncompletedRecipe(int totalRecipesCount) const {
    const auto& all = MergeMachinePersistentData.RecipesProgress;
    return int(all.size()) < totalRecipesCount || std::ranges::count(all, "", &MergeRecipe::ResultObjectType) > 0;
}

int MergeMachineDataHandler::GetRecipeProgress(std::string_view recipeId) const {
    const MergeRecipe* known = Find(recipeId);
    return known ? int(known->GameObjectTypes.size()) : 0;
}

bool MergeMachineDataHandler::IsRecipeCompleted(std::string_view recipeId) const {
    const MergeRecipe* known = Find(recipeId);
    return known && !known->ResultObjectType.empty();
}

bool MergeMachineDataHandler::HasObject(std::string_view recipeId, std::string_view type) const {
    const MergeRecipe* known = Find(recipeId);
    return known && (!known->ResultObjectType.empty() || std::ranges::count(known->GameObjectTypes, type) > 0);
}

void MergeMachineDataHandler::AddObject(std::string_view recipeId, std::string_view type) {
    auto* known = const_cast<MergeRecipe*>(Find(recipeId));
    if (!known)
        known = &MergeMachinePersistentData.RecipesProgress.emplace_back(MergeRecipe{std::string(recipeId), {}, {}});
    if (std::ranges::count(known->GameObjectTypes, type) > 0) return;
    known->GameObjectTypes.emplace_back(type);
    SaveData();
}

void MergeMachineDataHandler::AddResult(std::string_view recipeId, std::string_view resultType) {
    auto* known = const_cast<MergeRecipe*>(Find(recipeId));
    if (!known) return;
    known->ResultObjectType = resultType;
    SaveData();
}

int MergeMachineDataHandler::GetTotalCollectedObjects() const {
    int count = 0;
    for (const MergeRecipe& recipe : MergeMachinePersistentData.RecipesProgress)
        count += int(recipe.GameObjectTypes.size());
    return count;
}

void MergeMachineDataHandler::SaveData() { _persistentDataService.SaveData(MergeDataPath, MergeMachinePersistentData); }

}  // namespace game
