#include "scene/IKAttachments.h"

#include <algorithm>

namespace game {

void IKAttachmentsManager::Wake() {
    for (auto& target : attachments)
        if (target.attachmet) target.defaultPosition = target.attachmet->LocalPosition();
}

void IKAttachmentsManager::SetAttachments(const IKAttachmentsHandler* handler) {
    if (!handler || handler->ikAttachments.empty()) return ResetAttaches();
    attaches.clear();
    for (const auto& target : attachments) {
        const auto& grips = handler->ikAttachments;
        const auto grip = std::find_if(grips.begin(), grips.end(), [&](auto& g) { return g.side == target.side; });
        if (grip == grips.end()) continue;
        attaches.emplace_back(target.attachmet, grip->attachmet);
        setAttachments = true;
    }
    setRotations = handler->setRotations;
}

void IKAttachmentsManager::ResetAttaches() {
    setRotations = setAttachments = false;
    for (const auto& target : attachments)
        if (target.attachmet) target.attachmet->SetLocalPose(target.defaultPosition, Quaternion::Identity);
}

void IKAttachmentsManager::Update() {
    if (!setAttachments) return;
    for (const auto& [target, grip] : attaches) {
        if (!target || !grip) continue;
        target->SetPosition(grip->Position());
        if (setRotations) target->SetRotation(grip->Rotation());
    }
}

}  // namespace game
