#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/physics/Wheel.h"
#include "vehicles/net/ISyncBehaviour.h"

namespace engine {
class MeshRenderer;
}

namespace game {

// Shares the pose of a part. No scene of the game has this component.
class TransformSyncBehaviour : public Component, public ISyncBehaviour {
public:
    void SyncInternal(bool isMine) override;
    void Stream(NetworkStream& stream) override;

private:
    Vector3 position;
    Quaternion rotation;
    bool heard = false;
};

// Shares how a part is turned.
class RotationSyncBehaviour : public Component, public ISyncBehaviour {
public:
    void SyncInternal(bool isMine) override;
    void Stream(NetworkStream& stream) override;

private:
    Quaternion rotation;
    bool heard = false;
};

// Shares how a wheel is turned and how far it is sprung in. Only on the device that controls the vehicle does the wheel
// roll by itself. No scene of the game has this component.
class WheelSyncBehaviour : public Component, public ISyncBehaviour {
public:
    void SyncInternal(bool isMine) override;
    void Stream(NetworkStream& stream) override;

    void Wake() override;

private:
    Ref<Transform> vehicleTransform;  // the visible wheel
    Ref<engine::Wheel> wheelCollider;
    std::vector<Ref<MeshRenderer>> looks;  // all meshes of the vehicle
    Quaternion rotation;
    float height = 0;
    bool heard = false;
};

}  // namespace game
