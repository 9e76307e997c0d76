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

// Where the merge machine puts what it made. It stands there until the next one is on his way, unless the player has
// taken it along.
class MergeResultSpot : public Component {
public:
    void SetObject(engine::GameObject& object) { made = object; }
    void TryRemoveActorFromSpot();

private:
    Ref<engine::GameObject> made;
};

// Makes somebody new of several others. The player carries them to its spots, two at a time; when all of a recipe have
// gone in, the new one comes out and is in the catalogue from then on. When there is nothing left to make, it goes.
class MergeMachine : public Component {
public:
    static constexpr std::string_view UnlockPrefsKey = "MergeUnlock_";

    std::vector<Ref<MergeMachineSpot>> _mergeMachineSpots;  // two
    Ref<MergeResultSpot> _mergeResultSpot;
    std::vector<MergeRecipe> _mergeRecipes;  // one after the other
    std::vector<GameObjectTypeScale> _scalesData;
    Ref<Transform> _laserChargeFx;  // as large as its progress
    Ref<engine::GameObject> _laserRayFx;
    Ref<ParticleSystem> _mergeFinishFx;
    Ref<MeshRenderer> _pipeWater;  // as high as its progress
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
