#include "modes/party/MergeMachineDataHandler.h"

#include <algorithm>

namespace game {

const MergeRecipe* MergeMachineDataHandler::Find(std::string_view recipeId) const {
    const auto& all = _data->RecipesProgress;
    const auto found = std::ranges::find(all, recipeId, &MergeRecipe::Id);
    return found == all.end() ? nullptr : &*found;
}

bool MergeMachineDataHandler::HasUncompletedRecipe(int totalRecipesCount) const {
    const auto& all = _data->RecipesProgress;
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
    const MergeRecipe* recipe = Find(recipeId);
    if (recipe && std::ranges::count(recipe->GameObjectTypes, type) > 0) return;
    _data.Change([id = std::string(recipeId), type = std::string(type)](MergeMachinePersistentData& data) {
        auto& all = data.RecipesProgress;
        const auto known = std::ranges::find(all, id, &MergeRecipe::Id);
        MergeRecipe& recipe = known == all.end() ? all.emplace_back(MergeRecipe{id, {}, {}}) : *known;
        if (std::ranges::count(recipe.GameObjectTypes, type) == 0) recipe.GameObjectTypes.push_back(type);
    });
}

void MergeMachineDataHandler::AddResult(std::string_view recipeId, std::string_view resultType) {
    _data.Change([id = std::string(recipeId), type = std::string(resultType)](MergeMachinePersistentData& data) {
        const auto known = std::ranges::find(data.RecipesProgress, id, &MergeRecipe::Id);
        if (known != data.RecipesProgress.end()) known->ResultObjectType = type;
    });
}

int MergeMachineDataHandler::GetTotalCollectedObjects() const {
    int count = 0;
    for (const MergeRecipe& recipe : _data->RecipesProgress) count += int(recipe.GameObjectTypes.size());
    return count;
}

}  // namespace game
