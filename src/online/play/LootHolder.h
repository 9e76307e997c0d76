#pragma once

#include <vector>

#include "core/LootType.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"
#include "engine/render/Renderer.h"

namespace game::TarnwickOnline {

// A weapon or a jetpack that lies about in a room. The first player who walks into it gets it. It is only drawn when
// near.
class LootHolder : public NetworkComponent, public RealtimeListener {
public:
    LootType _type = LootType::None;
    Ref<Transform> _iconHolder;       // the parent of this object turns towards the camera
    Ref<GameObject> _visibilityRoot;  // the part that is hidden from afar; null: the whole object
    float _visibleDistance = 60;      // metres
    // Share of the screen's size by which it may be off the screen and still counts as visible.
    float _viewportPadding = 0.05f;
    int _visibilityCheckFrames = 10;

    LootType Type() const { return _type; }
    bool IsVisible() const { return _isVisibleForCamera; }

    void OnTriggerEnter(Collider& other) override;
    void OnOwnershipPassed(NetworkView& view, int previousOwner) override;
    void OnOwnershipFailed(int view) override;

    void Start() override;
    void Update() override;

private:
    void PickUp();
    void UpdateVisibility();

    bool asked = false;  // this device's player has touched it
    bool _isVisibleForCamera = true;
    float untilCheck = 0;  // usual frames until visibility is checked again
    // Each renderer, and whether it was enabled at the start.
    std::vector<std::pair<Ref<Renderer>, bool>> _visibilityRenderers;
};

}  // namespace game::TarnwickOnline
