#pragma once

#include "engine/base/Component.h"
#include "engine/math/Quaternion.h"

namespace engine {
class CharacterController;
}

namespace game {

class TheTrain_Train;
namespace TarnwickOnline {
class bl_FirstPersonControllerBase;
}

// Takes the player of this device along who stands on the train. On the engine's object.
class TheTrain_PlayerCarrier : public Component {
public:
    float _rayDistance = 2;  // metres below him that he may hover over it
    bool _rotatePlayerWithTrain = true;
    float _minDeltaTime = 0.0001f;         // seconds
    float _minCarryMoveDistance = 0.001f;  // metres

    // Around every placement of the train.
    void CapturePlayerBeforeTrainMove();
    void ApplyPlayerCarryAfterTrainMove();
    void ReleaseTrackedPlayer();

    // Which part of the train the player stands on, and his place there. False when he is elsewhere.
    bool TryGetLocalPlayerTrainPose(Transform*& part, Vector3& localPosition, Quaternion& localRotation) const;

    void OnDisable() override { ReleaseTrackedPlayer(); }
    void OnDestroy() override { ReleaseTrackedPlayer(); }

private:
    struct Rider {
        Transform* place = nullptr;
        CharacterController* body = nullptr;  // null: there is no player
        bool offline = false;
    };
    Rider FindPlayer() const;
    Transform* FindPartBelow(const Rider& rider) const;
    void ApplyCarryMovement(const Rider& rider, Vector3 way);
    void UpdatePlatformVelocity(Vector3 way);
    void ClearPlatformVelocity();
    static void SetOnBoardOffline(bool onBoard);

    Ref<Transform> _trackedPart;  // none: nobody is carried
    Vector3 _trackedLocalPosition;
    Quaternion _trackedLocalRotation;
    bool _trackedOfflinePlayer = false;
    Ref<TarnwickOnline::bl_FirstPersonControllerBase> _lastOnlineController;
};

}  // namespace game
