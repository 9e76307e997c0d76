#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/ui/Image.h"

namespace engine {
class Renderer;
}

namespace game {

// The tank of the player's jetpack. While there is fuel the jump button thrusts; with an empty tank it jumps.
class JeckPackBahavior : public Singleton<JeckPackBahavior> {
public:
    float fuelConsumptionRate = 0.5f;  // of the tank, in a real second of thrust
    float boostForce = 5;              // metres a second upwards
    Ref<Image> fuelBar;

    float Fuel() const { return fuel; }  // 0 to 1
    void UpdateBoost();                  // once a frame of thrust
    void SetFull();

    void Start() override;

private:
    void SetFuel(float amount);
    static bool IsForbidden();  // on this map

    float fuel = 1;
};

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
