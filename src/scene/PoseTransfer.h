#pragma once

// No scene of the game has this component.

#include <vector>

#include "engine/base/Component.h"

namespace game {

// Copies the pose of one figure to another whose bones have other rotations at rest. Call CaptureReferencePose while
// both figures are in the same pose.
class PoseTransfer : public Component {
public:
    struct BonePair {
        Ref<Transform> source, target;
        Quaternion sourceReferenceRotation, targetReferenceRotation;
    };

    Ref<Transform> sourceRoot, targetRoot;
    bool copyRootPosition = true;
    std::vector<BonePair> bones;
    bool _transferPose = false;  // set it to true to copy the pose once

    void CaptureReferencePose();
    void TransferPose();

    void Update() override;
};

}  // namespace game
