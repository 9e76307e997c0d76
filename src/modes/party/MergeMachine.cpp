#include "modes/party/MergeMachine.h"

#include <algorithm>

#include "actors/ActorsController.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/MainKelvaryPanel.h"
#include "content/SaveManager.h"
#include "content/SaveObject.h"
#include "core/CustomGameplayTools.h"
#include "core/LoggerHelper.h"
#include "economy/shop/CharactersCategoryOffersController.h"
#include "engine/base/Coroutine.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Preferences.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "services/AnalticsManager.h"
#include "world/ObjectShaker.h"

namespace game {

using engine::GameObject;

void MergeResultSpot::TryRemoveActorFromSpot() {
    if (!made) return;
    for (const Collider* near : Physics().OverlapSphere(transform.Position() + Vector3::Up, 2))
        if (near->transform.IsChildOf(made->GetTransform())) {
            Destroy(*made);
            made = {};
            return;
        }
}

void MergeMachine::Wake() {
    // Reads the file again, as the template may have read it before its last change.
    _dataHandler = MergeMachineDataHandler();
    SetWater(0);
    if (_laserRayFx) _laserRayFx->SetActive(false);
    if (!_dataHandler.HasUncompletedRecipe(int(_mergeRecipes.size()))) Destroy(gameObject);
}

void MergeMachine::Start() { StartRoutine(Begin()); }

Routine MergeMachine::Begin() {
    while (!GameObjectManager::Instance() || !ActorsController::Instance()) co_await NextFrame();
    for (const auto& spot : _mergeMachineSpots)
        spot->onSetObject = [this](game::GameObjectType type) { OnAddedObject(type); };
    if (!TrySelectNewRecipe()) {
        Destroy(gameObject);
        co_return;
    }
    StartRoutine(SpawnLoadedCharacters());
}

// --- Recipes ---

bool MergeMachine::TrySelectNewRecipe() {
    const auto next = std::ranges::find_if(
        _mergeRecipes, [this](const MergeRecipe& recipe) { return !_dataHandler.IsRecipeCompleted(recipe.Id); });
    _currentRecipe = next == _mergeRecipes.end() ? nullptr : &*next;
    Preferences().SetInt("EventFinished_MergeMachine", _currentRecipe ? 0 : 1);
    Preferences().Save();
    if (!_currentRecipe) return false;
    SetRecipeObjectTypes();
    UpdateRecipeProgress();
    return true;
}

// Gives the spots the next pair of characters. If all were brought but there is no result, the game was closed while
// the last pair went in: that pair has to go in again.
void MergeMachine::SetRecipeObjectTypes() {
    const auto& wanted = _currentRecipe->GameObjectTypes;
    if (wanted.empty()) return;
    const auto missing = std::find_if(wanted.begin(), wanted.end() - 1, [this](const std::string& type) {
        return !_dataHandler.HasObject(_currentRecipe->Id, type);
    });
    const size_t first = size_t(missing - wanted.begin()) / 2 * 2;
    for (size_t i = 0; i < _mergeMachineSpots.size() && first + i < wanted.size(); ++i)
        if (const auto type = EnumFromName<game::GameObjectType>(wanted[first + i]))
            _mergeMachineSpots[i]->SetObjectType(*type);
}

// Restores characters that were brought before the game was closed.
Routine MergeMachine::SpawnLoadedCharacters() {
    for (const auto& spot : _mergeMachineSpots) {
        const game::GameObjectType type = spot->NeededObjectType;
        if (!_dataHandler.HasObject(_currentRecipe->Id, NameOf(type))) continue;
        GameObject* made = co_await SpawnObject(type, spot->transform.Position());
        if (made && !spot->Held()) spot->SetObject(*made);
    }
}

Task<GameObject*> MergeMachine::SpawnObject(game::GameObjectType type, Vector3 position) {
    const Ref<GameObject> original(co_await GameObjectManager::Instance()->ConvertEnumToPrefab(type));
    if (!original) {
        LoggerHelper::Log("[MergeMachine] Can't find prefab for " + std::string(NameOf(type)));
        co_return nullptr;
    }
    GameObject* made =
        co_await GameObjectManager::Instance()->SpawnNewObject(original, position, transform.Rotation(), false, false);
    if (const auto* scale = made ? ScaleOf(type) : nullptr)
        made->GetTransform().SetLocalScale(Vector3::One * scale->Scale);
    co_return made;
}

const GameObjectTypeScale* MergeMachine::ScaleOf(game::GameObjectType type) const {
    const auto found = std::ranges::find(_scalesData, NameOf(type), &GameObjectTypeScale::GameObjectType);
    return found == _scalesData.end() ? nullptr : &*found;
}

void MergeMachine::OnAddedObject(game::GameObjectType type) {
    _dataHandler.AddObject(_currentRecipe->Id, NameOf(type));
    if (_mergeResultSpot) _mergeResultSpot->TryRemoveActorFromSpot();
    UpdateRecipeProgress();
    SendCollectedObjectsEvent();
    for (const auto& spot : _mergeMachineSpots)
        if (const auto* scale = ScaleOf(type); scale && spot->Held() && spot->NeededObjectType == type)
            spot->Held()->GetTransform().SetLocalScale(Vector3::One * scale->Scale);
    const bool full = std::ranges::all_of(_mergeMachineSpots, [](const auto& spot) { return spot->Held(); });
    if (full && !std::exchange(merging, true)) StartRoutine(RemoveObjectsWithEffects());
}

// --- Progress ---

void MergeMachine::UpdateRecipeProgress() {
    const int have = _dataHandler.GetRecipeProgress(_currentRecipe->Id);
    const int total = int(_currentRecipe->GameObjectTypes.size());
    if (_progressText) _progressText->text = std::to_string(have) + " / " + std::to_string(total);
    const float progress = total > 0 ? float(have) / float(total) : 0;
    if (progress != std::exchange(_recipeProgress, progress)) UdateProgressEffects();
}

void MergeMachine::UdateProgressEffects() {
    if (_laserChargeFx) {
        _laserChargeFx->gameObject.SetActive(_recipeProgress > 0);
        Tweens::Kill(*_laserChargeFx);
        Tweens::Scale(*_laserChargeFx, std::max(_recipeProgress, 0.01f), 0.5f);
    }
    filling.Kill();
    filling = Tweens::Value(*this, &MergeMachine::water, _recipeProgress, 2).Ease(Ease::Linear).OnUpdate([this] {
        SetWater(water);
    });
}

void MergeMachine::SetWater(float part) {
    water = part;
    if (_pipeWater) _pipeWater->OwnMaterial().hiddenAbove = 1 - part;
}

void MergeMachine::SendCollectedObjectsEvent() const {
    static constexpr const char* key = "MergeMachine_ObjectsCollected";
    const int total = _dataHandler.GetTotalCollectedObjects();
    if (Preferences().GetInt(key) >= total) return;
    AnalticsManager::SendEvent("MobPrison", std::to_string(total));
    Preferences().SetInt(key, total);
    Preferences().Save();
}

// --- Merging ---

Routine MergeMachine::RemoveObjectsWithEffects() {
    for (const auto& spot : _mergeMachineSpots) {
        const auto* scale = ScaleOf(spot->NeededObjectType);
        spot->StartClearSpot(scale ? scale->VacuumOffset : 3);
    }
    sound->PlayOneShot(_vacuumSFX);
    co_await RealSeconds(1.6f);
    for (const auto& spot : _mergeMachineSpots) spot->ClearSpot();
    merging = false;
    if (_recipeProgress == 1) {
        if (_laserRayFx) _laserRayFx->SetActive(true);
        if (_shaker) _shaker->StartShake();
        sound->PlayOneShot(_rayFX);
        sound->PlayOneShot(_chargeSFX);
        co_await RealSeconds(2.1f);
        sound->PlayOneShot(_spawnSFX);
        const std::string name = _currentRecipe->ResultObjectType;
        _dataHandler.AddResult(_currentRecipe->Id, name);
        if (_laserRayFx) _laserRayFx->SetActive(false);
        if (_mergeFinishFx) {
            _mergeFinishFx->gameObject.SetActive(true);
            _mergeFinishFx->Play();
        }
        const auto type = EnumFromName<game::GameObjectType>(name).value_or(game::GameObjectType::None);
        if (GameObject* made = co_await SpawnObject(type, _mergeResultSpot->transform.Position())) {
            made->GetTransform().SetRotation(_mergeResultSpot->transform.Rotation());
            _mergeResultSpot->SetObject(*made);
            if (auto* save = made->GetComponent<SaveObject>()) {
                CustomGameplayTools::InvokeActionForAllGameTypes(&SaveObject::SetGameObjectType, save, {name});
                auto& all = *SaveManager::objectsToSave;
                if (!std::ranges::count(all, Ref<SaveObject>(save))) all.emplace_back(save);
            }
        }
        UnlockObject(type);
    }
    const bool goesOn = TrySelectNewRecipe();
    co_await RealSeconds(1.5f);
    if (!goesOn) GoAway();
}

void MergeMachine::UnlockObject(game::GameObjectType type) const {
    Preferences().SetInt(std::string(UnlockPrefsKey) + std::string(NameOf(type)), 1);
    Preferences().Save();
    if (auto* panel = MainKelvaryPanel::Instance()) panel->UpdateMergedObjects();
    if (auto* offers = FindComponent<CharactersCategoryOffersController>(true)) offers->UpdatePurchasedItems();
}

void MergeMachine::GoAway() {
    for (Collider* solid : GetComponentsInChildren<Collider>(true)) Destroy(*solid);
    filling.Kill();
    Tweens::Scale(transform, 0.01f, 0.4f).OnComplete([this] { Destroy(gameObject); });
}

}  // namespace game
