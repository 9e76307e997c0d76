#pragma once

#include <string>
#include <vector>

#include "core/JSONDataService.h"
#include "core/StoredRecord.h"

namespace game {

// What the merge machine makes of whom. Its progress is kept in the same form: then it holds who was delivered so far,
// and the result once that was made.
struct MergeRecipe {
    std::string Id;
    std::vector<std::string> GameObjectTypes;  // by name, two at a time
    std::string ResultObjectType;

    RECORD_FIELDS(Id, GameObjectTypes, ResultObjectType)
};

struct MergeMachinePersistentData {
    std::vector<MergeRecipe> RecipesProgress;

    RECORD_FIELDS(RecipesProgress)
};

// Remembers from one run to the next what the merge machine was given.
class MergeMachineDataHandler {
public:
    static constexpr std::string_view MergeDataPath = "/MergeMachineData.json";

    bool HasUncompletedRecipe(int totalRecipesCount) const;
    int GetRecipeProgress(std::string_view recipeId) const;  // how many were delivered
    bool IsRecipeCompleted(std::string_view recipeId) const;
    // Whoever went into a completed recipe counts as delivered, whatever his name.
    bool HasObject(std::string_view recipeId, std::string_view type) const;
    void AddObject(std::string_view recipeId, std::string_view type);  // once
    void AddResult(std::string_view recipeId, std::string_view resultType);
    int GetTotalCollectedObjects() const;

private:
    const MergeRecipe* Find(std::string_view recipeId) const;

    StoredRecord<MergeMachinePersistentData> _data{std::make_shared<JSONDataService>(), MergeDataPath};
};

}  // namespace game
