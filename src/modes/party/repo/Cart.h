#pragma once

#include "engine/base/Component.h"
#include "engine/math/Color.h"
#include "modes/party/repo/IMazeItem.h"

namespace engine {
class MeshRenderer;
class WorldText;
}  // namespace engine

namespace game {
class InteractableGravyObject;
}

namespace game::Logic::RepoMazeMod {

class LootContainer;

// The cart for the loot. The player pushes it with the gravity gun, and can't run while he does.
class Cart : public Component {
public:
    Ref<game::Logic::RepoMazeMod::LootContainer> _lootContainer;
    Ref<WorldText> _contentTotalCostDisplay;
    Ref<InteractableGravyObject> _gravyObject;
    Ref<Transform> _model;                // turns in the direction in which the player looks
    Ref<MeshRenderer> _cartMeshRenderer;  // the colour shows whether the cart is held
    Ref<GameObject> _greenIndicator, _redIndicator;
    Color _greenColor{0.36f, 0.89f, 0.23f}, _redColor{0.89f, 0.3f, 0.2f};
    float rotationSpeed = 5;  // part of the remaining angle a second

    game::Logic::RepoMazeMod::LootContainer* LootContainer() const { return _lootContainer.Get(); }
    void ResetToStart(Vector3 position, Quaternion rotation);  // empties the cart and sets it upright
    void Remove();

    void OnEnable() override;
    void OnDisable() override;
    void Start() override { ShowHold(false); }
    void LateUpdate() override;

private:
    void OnItemsChanged();
    void OnItemPriceChanged(IMazeItem& item);
    void MatchRotationY(const Transform& camera, float speed);
    void HoldChanged(bool held);
    void ShowHold(bool held);

    bool _holdLastFrame = false;
};

}  // namespace game::Logic::RepoMazeMod
