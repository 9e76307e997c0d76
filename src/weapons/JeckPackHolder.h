#pragma once

#include <utility>
#include <vector>

#include "engine/base/Component.h"

namespace engine {
class Renderer;
}

namespace game {

// A jetpack that lies about: walking into it fills the tank. Only offline. Far off and out of sight it is not drawn.
class JeckPackHolder : public Component {
public:
    Ref<GameObject> visibilityRoot;
    float visibleDistance = 60;      // metres
    float viewportPadding = 0.05f;   // part of the view
    int visibilityCheckFrames = 10;  // between two looks

    void TakeJeckpack();

    void Start() override;
    void Update() override;
    void OnTriggerEnter(Collider& other) override;

private:
    int Period() const { return visibilityCheckFrames < 1 ? 1 : visibilityCheckFrames; }
    bool IsInView(const Camera& camera) const;
    void Show(bool visible);

    int frames = 0;
    std::vector<std::pair<Ref<Renderer>, bool>> visibilityRenderers;  // with whether they were on
    bool isVisibleForCamera = true;
};

}  // namespace game
