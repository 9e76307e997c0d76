#pragma once

#include <vector>

#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"
#include "engine/render/Renderer.h"
#include "weapons/LootType.h"

namespace game::TarnwickOnline {

// A weapon or a jetpack that lies about in a room: whoever walks into it first has it. It is drawn only from near by.
class LootHolder : public NetworkComponent, public RealtimeListener {
public:
    LootType _type = LootType::None;
    Ref<Transform> _iconHolder;       // its parent turns towards who looks
    Ref<GameObject> _visibilityRoot;  // what is hidden; without one the whole
    float _visibleDistance = 60;      // metres
    float _viewportPadding = 0.05f;   // of the screen, beyond its edges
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

    bool asked = false;  // the own player has touched it
    bool _isVisibleForCamera = true;
    float untilCheck = 0;  // usual frames
    // With whether each shows at all.
    std::vector<std::pair<Ref<Renderer>, bool>> _visibilityRenderers;
};

}  // namespace game::TarnwickOnline
