#pragma once

#include <string>
#include <vector>

#include "core/JSONDataService.h"
#include "core/StoredRecord.h"

namespace game {

// A recipe of the merge machine. Stored progress has the same form: GameObjectTypes are then the characters delivered
// so far, and ResultObjectType is empty until the result was made.
struct MergeRecipe {
    std::string Id;
    std::vector<std::string> GameObjectTypes;  // names of the types, delivered two at a time
    std::string ResultObjectType;

    RECORD_FIELDS(Id, GameObjectTypes, ResultObjectType)
};

struct MergeMachinePersistentData {
    std::vector<MergeRecipe> RecipesProgress;

    RECORD_FIELDS(RecipesProgress)
};

// Stores which characters the merge machine has been given, and which results it has made.
class MergeMachineDataHandler {
public:
    static constexpr std::string_view MergeDataPath = "/MergeMachineData.json";

    bool HasUncompletedRecipe(int totalRecipesCount) const;
    int GetRecipeProgress(std::string_view recipeId) const;  // number of characters delivered
    bool IsRecipeCompleted(std::string_view recipeId) const;
    // Always true for a completed recipe, whatever the type.
    bool HasObject(std::string_view recipeId, std::string_view type) const;
    void AddObject(std::string_view recipeId, std::string_view type);  // does nothing if the recipe has it already
    void AddResult(std::string_view recipeId, std::string_view resultType);
    int GetTotalCollectedObjects() const;

private:
    const MergeRecipe* Find(std::string_view recipeId) const;

    StoredRecord<MergeMachinePersistentData> _data{std::make_shared<JSONDataService>(), MergeDataPath};
};

}  // namespace game
