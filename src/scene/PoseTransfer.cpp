#include "scene/PoseTransfer.h"

#include <utility>

namespace game {

void PoseTransfer::CaptureReferencePose() {
    for (BonePair& pair : bones) {
        if (!pair.source || !pair.target) continue;
        pair.sourceReferenceRotation = pair.source->Rotation();
        pair.targetReferenceRotation = pair.target->Rotation();
    }
}

void PoseTransfer::TransferPose() {
    for (const BonePair& pair : bones)
        if (pair.source && pair.target)
            pair.target->SetRotation(pair.source->Rotation() * pair.sourceReferenceRotation.Inverse() *
                                     pair.targetReferenceRotation);
    if (sourceRoot && targetRoot && copyRootPosition) targetRoot->SetPosition(sourceRoot->Position());
}

void PoseTransfer::Update() {
    if (std::exchange(_transferPose, false)) TransferPose();
}

}  // namespace game
