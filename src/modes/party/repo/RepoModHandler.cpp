#include "modes/party/repo/RepoModHandler.h"

#include "catalogue/InteractableGravyObject.h"
#include "content/SaveButton.h"
#include "core/CustomGameplayTools.h"
#include "engine/data/Resources.h"
#include "modes/party/maze/MazeSpawner.h"
#include "modes/party/repo/Cart.h"
#include "modes/party/repo/ObjectsVisibilityHandler.h"
#include "modes/party/repo/RepoLootStation.h"
#include "player/FreeCamModeButton.h"
#include "player/RespawnButton.h"

namespace game::Logic::RepoMazeMod {

RepoModHandler::RepoModHandler() = default;
RepoModHandler::RepoModHandler(const RepoModHandler& original)
    : Component(original),
      _cartSpawnPoint(original._cartSpawnPoint),
      _repoLootStationSpawnPoint(original._repoLootStationSpawnPoint),
      _mazeSpawner(original._mazeSpawner) {}
RepoModHandler::~RepoModHandler() = default;

void RepoModHandler::OnEnable() {
    RespawnButton::OnRespawned->Add(*this, &RepoModHandler::OnPlayerRespawned);
    _mazeSpawner->OnHolderPlaced.Add(*this, &RepoModHandler::OnHolderPlaced);
}

void RepoModHandler::OnDisable() {
    RespawnButton::OnRespawned->Remove(*this, &RepoModHandler::OnPlayerRespawned);
    if (_mazeSpawner) _mazeSpawner->OnHolderPlaced.Remove(*this, &RepoModHandler::OnHolderPlaced);
}

void RepoModHandler::Start() { StartRoutine(SetUp()); }

Routine RepoModHandler::SetUp() {
    while (!CustomGameplayTools::IsSceneActive("MainGameplay")) co_await NextFrame();
    while (!SaveButton::Instance()) co_await NextFrame();
    HideSaveButtons();
    SpawnCart();
    SpawnLootStation();
    while (!_mazeSpawner->MazeCellsIsReady()) co_await NextFrame();
    _objectsVisibility = std::make_unique<ObjectsVisibilityHandler>(_items, 50, 0.1f);
}

void RepoModHandler::HideSaveButtons() {
    auto* camera = FindComponent<FreeCamModeButton>(true);
    for (SaveButton* button : FindComponents<SaveButton>(true)) {
        button->Hide();
        // Otherwise the button would be shown again when the player leaves the free camera.
        if (camera) std::erase(camera->objectsToSwitch, &button->gameObject);
    }
}

static GameObject& Spawn(const char* path, const Transform& point) {
    return Instantiate(*Resources().Load<GameObject>(path), point.Position(), point.Rotation());
}

void RepoModHandler::SpawnCart() {
    _cart = Spawn(CartPrefabPath, *_cartSpawnPoint).GetComponent<game::Logic::RepoMazeMod::Cart>();
}

void RepoModHandler::SpawnLootStation() { Spawn(LootStationPrefabPath, *_repoLootStationSpawnPoint); }

void RepoModHandler::OnHolderPlaced(GameObject& holder) {
    if (_objectsVisibility)
        _objectsVisibility->Add(holder.GetTransform());
    else
        _items.emplace_back(holder.GetTransform());
}

void RepoModHandler::Update() {
    if (_objectsVisibility) _objectsVisibility->Tick();
}

void RepoModHandler::OnPlayerRespawned() {
    if (!_cart) return;
    if (!_cart->_gravyObject->LevitationActive)
        return _cart->ResetToStart(_cartSpawnPoint->Position(), _cartSpawnPoint->Rotation());
    _cart->Remove();  // a cart that floats would rise again
    SpawnCart();
}

}  // namespace game::Logic::RepoMazeMod
