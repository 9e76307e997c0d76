#pragma once

// No scene of the game has it.

#include <vector>

#include "engine/base/Component.h"

namespace game {

// Puts one figure into the pose of another whose bones stand differently at rest. Take the references while both strike
// the same pose.
class PoseTransfer : public Component {
public:
    struct BonePair {
        Ref<Transform> source, target;
        Quaternion sourceReferenceRotation, targetReferenceRotation;
    };

    Ref<Transform> sourceRoot, targetRoot;
    bool copyRootPosition = true;
    std::vector<BonePair> bones;
    bool _transferPose = false;  // set it to have the pose taken over once

    void CaptureReferencePose();
    void TransferPose();

    void Update() override;
};

}  // namespace game
