#pragma once

#include "engine/base/Static.h"
#include "engine/render/LineRenderer.h"
#include "weapons/hands/PowerHands.h"

namespace game {

// Hands that fly out on ropes, cling to a wall and haul the player there. The next press of the fire button calls them
// back.
class GrabHands : public HandsOfPower {
public:
    static inline Static<bool> IsGrabbing{false};  // meanwhile he does not walk

    struct Hand {
        Ref<Transform> hand, model;  // it flies with its looks below it
        Ref<Transform> joint;        // on the arm, where it rests
        Ref<Transform> linePoint;    // where the rope is tied to it
        Ref<LineRenderer> rope;      // from the arm
    };
    std::vector<Hand> hands;
    uint32_t hitLayers = 0;
    float handsMoveSpeed = 20;  // part of the way that is left, in a second
    float handsMaxDistance = 50;
    float pullPlayerSpeed = 25;  // metres a second
    float rotationSpeed = 12;
    Ref<AudioSource> flySound, grabSound;

    void TryHitObject();
    void OnShot() { TryHitObject(); }
    void FinishShooting();
    void MoveHandsBackInstant();

    void Fire(float = 1) override {}  // it watches the button itself
    void Update() override;
    void OnDisable() override;
    void OnDestroy() override { IsGrabbing = false; }

private:
    bool CanGrab(const RaycastHit& hit) const;
    void WatchButton();
    void StartGrab();
    void FlyOut();
    void FlyBack();
    void Pull();
    void TurnToSurface();
    void DrawRopes();
    void EndGrab();

    static constexpr Vector3 playerToHandsOffset{0, -1.5f, 0};  // he hangs so far below them
    Vector3 targetHookPoint, targetSurfaceNormal;
    bool shot = false, shotButtonUp = true;
    bool grabbing = false, movingHandsForGrab = false, pullingPlayer = false, cancelingGrab = false;
};

}  // namespace game
