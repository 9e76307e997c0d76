#pragma once

#include <string>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Routine.h"
#include "engine/base/Task.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/WorldText.h"
#include "modes/party/GameObjectTypeScale.h"
#include "modes/party/MergeMachineDataHandler.h"
#include "modes/party/MergeMachineSpot.h"

namespace game {

// The spot where the merge machine puts a character that it has made. The character stands there until the player
// brings the first one for the next recipe, unless the player has taken it away.
class MergeResultSpot : public Component {
public:
    void SetObject(engine::GameObject& object) { made = object; }
    void TryRemoveActorFromSpot();

private:
    Ref<engine::GameObject> made;
};

// Merges several characters into a new one. The player carries them to its two spots, two at a time. When all
// characters of a recipe are in, the new one comes out, and is in the catalogue from then on. The machine disappears
// when no recipe is left.
class MergeMachine : public Component {
public:
    static constexpr std::string_view UnlockPrefsKey = "MergeUnlock_";

    std::vector<Ref<MergeMachineSpot>> _mergeMachineSpots;  // two
    Ref<MergeResultSpot> _mergeResultSpot;
    std::vector<MergeRecipe> _mergeRecipes;  // worked through in this order
    std::vector<GameObjectTypeScale> _scalesData;
    Ref<Transform> _laserChargeFx;  // scaled by the progress of the recipe
    Ref<engine::GameObject> _laserRayFx;
    Ref<ParticleSystem> _mergeFinishFx;
    Ref<MeshRenderer> _pipeWater;  // filled by the progress of the recipe
    Ref<AudioSource> sound;
    AudioClipRef _vacuumSFX, _chargeSFX, _spawnSFX, _rayFX;
    Ref<WorldText> _progressText;
    Ref<ObjectShaker> _shaker;

    void Wake() override;
    void Start() override;

private:
    Routine Begin();
    bool TrySelectNewRecipe();
    void SetRecipeObjectTypes();
    Routine SpawnLoadedCharacters();
    Task<engine::GameObject*> SpawnObject(game::GameObjectType type, Vector3 position);
    const GameObjectTypeScale* ScaleOf(game::GameObjectType type) const;
    void OnAddedObject(game::GameObjectType type);
    void UpdateRecipeProgress();
    void UdateProgressEffects();
    void SetWater(float part);
    void SendCollectedObjectsEvent() const;
    Routine RemoveObjectsWithEffects();
    void UnlockObject(game::GameObjectType type) const;
    void GoAway();

    MergeMachineDataHandler _dataHandler;
    const MergeRecipe* _currentRecipe = nullptr;
    float _recipeProgress = 0;  // 0 to 1
    float water = 0;
    Tween filling;
    bool merging = false;
};

}  // namespace game
