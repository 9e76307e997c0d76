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

// Moves this device's player along while he stands on the train. It is a component of the engine's object.
class TheTrain_PlayerCarrier : public Component {
public:
    float _rayDistance = 2;  // metres below the player in which the train still counts as under him
    bool _rotatePlayerWithTrain = true;
    float _minDeltaTime = 0.0001f;         // seconds
    float _minCarryMoveDistance = 0.001f;  // metres

    // Call the first one before and the second one after every move of the train.
    void CapturePlayerBeforeTrainMove();
    void ApplyPlayerCarryAfterTrainMove();
    void ReleaseTrackedPlayer();

    // Finds the part of the train that the player stands on, and his place there. Returns false when he is elsewhere.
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

    Ref<Transform> _trackedPart;  // the part that the player stands on; null: nobody is carried
    Vector3 _trackedLocalPosition;
    Quaternion _trackedLocalRotation;
    bool _trackedOfflinePlayer = false;
    Ref<TarnwickOnline::bl_FirstPersonControllerBase> _lastOnlineController;
};

}  // namespace game
