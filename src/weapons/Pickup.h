#pragma once

#include <utility>
#include <vector>

#include "engine/base/Component.h"

namespace engine {
class Renderer;
}

namespace game {

// Something that the player takes by walking into it. It exists only offline. It isn't drawn while it is far away or
// out of sight.
class Pickup : public Component {
public:
    Ref<GameObject> visibilityRoot;  // the part that is hidden; null: the whole object
    float visibleDistance = 60;      // metres
    float viewportPadding = 0.05f;   // margin round the screen that counts as visible, as a part of its size
    int visibilityCheckFrames = 10;  // number of frames between two checks, at sixty frames a second

    void Start() override;
    void Update() override;

protected:
    virtual bool IsInView(const Camera& camera) const;
    virtual void OnSeen(const Camera&) {}  // called at each check that finds it in view

    bool IsNear(const Camera& camera) const;
    bool IsWithin(Vector3 pointOfView) const;

private:
    int Period() const { return visibilityCheckFrames < 1 ? 1 : visibilityCheckFrames; }
    void Show(bool visible);

    float frames = 0;                                                 // frames since the last check, at sixty a second
    std::vector<std::pair<Ref<Renderer>, bool>> visibilityRenderers;  // each with whether it was switched on at first
    bool isVisibleForCamera = true;
};

// Keeps an object a little above the ground, where it turns and floats up and down, so that players see that it can be
// taken.
class Floating : public Component {
public:
    float height = 0.5f;  // metres
    float turn = 70;      // degrees a second

    void Start() override;
    void Update() override;
};

}  // namespace game
