#pragma once

#include "engine/base/Static.h"
#include "engine/render/LineRenderer.h"
#include "weapons/hands/PowerHands.h"

namespace game {

// Hands that fly out on ropes, hold on to a wall and pull the player there. The next press of the fire button brings
// them back.
class GrabHands : public HandsOfPower {
public:
    static inline Static<bool> IsGrabbing{false};  // the player can't walk meanwhile

    struct Hand {
        Ref<Transform> hand, model;  // the flying hand, and its model below it
        Ref<Transform> joint;        // place on the arm to which the hand returns
        Ref<Transform> linePoint;    // place on the hand where the rope is tied
        Ref<LineRenderer> rope;      // runs from the arm to the hand
    };
    std::vector<Hand> hands;
    uint32_t hitLayers = 0;
    float handsMoveSpeed = 20;  // part of the remaining way that the hands fly in a second
    float handsMaxDistance = 50;
    float pullPlayerSpeed = 25;  // metres a second
    float rotationSpeed = 12;
    Ref<AudioSource> flySound, grabSound;

    void TryHitObject();
    void OnShot() { TryHitObject(); }
    void FinishShooting();
    void MoveHandsBackInstant();

    void Fire(float = 1) override {}  // Update checks the fire button instead
    void Update() override;
    void OnDisable() override;
    void OnDestroy() override { IsGrabbing = false; }

private:
    bool CanGrab(const RaycastHit& hit) const;
    void WatchButton();
    void StartGrab();
    float PartOfWay() const;
    void FlyOut();
    void FlyBack();
    void Pull();
    void TurnToSurface();
    void DrawRopes();
    void EndGrab();
    void LetGo();

    static constexpr Vector3 playerToHandsOffset{0, -1.5f, 0};  // the player hangs this far below the hands
    Vector3 targetHookPoint, targetSurfaceNormal;
    bool shot = false, shotButtonUp = true;
    bool grabbing = false, movingHandsForGrab = false, pullingPlayer = false, cancelingGrab = false;
};

}  // namespace game
