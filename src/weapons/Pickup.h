#pragma once

#include <utility>
#include <vector>

#include "engine/base/Component.h"

namespace engine {
class Renderer;
}

namespace game {

// Something that lies about for the player to take by walking into it. Only offline. Far off and out of sight it is not
// drawn.
class Pickup : public Component {
public:
    Ref<GameObject> visibilityRoot;  // what is hidden; without one all of it
    float visibleDistance = 60;      // metres
    float viewportPadding = 0.05f;   // part of the view
    int visibilityCheckFrames = 10;  // usual ones between two looks

    void Start() override;
    void Update() override;

protected:
    virtual bool IsInView(const Camera& camera) const;
    virtual void OnSeen(const Camera&) {}  // at every look that finds it in view

    bool IsNear(const Camera& camera) const;
    bool IsWithin(Vector3 pointOfView) const;

private:
    int Period() const { return visibilityCheckFrames < 1 ? 1 : visibilityCheckFrames; }
    void Show(bool visible);

    float frames = 0;                                                 // usual ones since the last look
    std::vector<std::pair<Ref<Renderer>, bool>> visibilityRenderers;  // with whether they were on
    bool isVisibleForCamera = true;
};

// Keeps an object a little above the ground, where it rises and sinks, so that it is seen as something to take.
class Floating : public Component {
public:
    float height = 0.5f;  // metres
    float turn = 70;      // degrees a second

    void Start() override;
    void Update() override;
};

}  // namespace game
