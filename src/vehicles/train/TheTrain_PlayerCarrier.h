#pragma once

#include "engine/base/Component.h"
#include "engine/math/Quaternion.h"

namespace game {

// Knows where on the train this device's player stands. It is a component of the engine's object.
class TheTrain_PlayerCarrier : public Component {
public:
    // Finds the part of the train that the player stands on, and his place there. Returns false when he is elsewhere.
    bool TryGetLocalPlayerTrainPose(Transform*& part, Vector3& localPosition, Quaternion& localRotation) const;

    void Update() override;
    void OnDisable() override { SetOnBoardOffline(false); }

private:
    void SetOnBoardOffline(bool onBoard);

    bool wasOnBoard = false;
};

}  // namespace game
