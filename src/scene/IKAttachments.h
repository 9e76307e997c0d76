#pragma once

#include <utility>
#include <vector>

#include "core/Direction.h"
#include "engine/base/Component.h"

namespace game {

class IKAttachmentsHandler;

// Keeps the first-person hands on the grips of the held weapon while its animation moves it.
class IKAttachmentsManager : public Component {
public:
    // A target for one hand on the character, or a grip for one hand on a weapon.
    struct IkAttachments {
        Direction side = Direction::left;
        Ref<Transform> attachmet;
        Vector3 defaultPosition;  // where a target is when there is no grip, in its parent
    };

    std::vector<IkAttachments> attachments;  // the targets of the hands

    // Moves the hands to the grips of this weapon. If it is null or has no grips, the hands return to their default
    // places.
    void SetAttachments(const IKAttachmentsHandler* handler);
    void ResetAttaches();

    void Wake() override;
    void Update() override;

private:
    std::vector<std::pair<Ref<Transform>, Ref<Transform>>> attaches;  // pairs of target and grip
    bool setAttachments = false;
    bool setRotations = false;
};

// The grips of a weapon.
class IKAttachmentsHandler : public Component {
public:
    std::vector<IKAttachmentsManager::IkAttachments> ikAttachments;
    bool setRotations = true;  // the hands also turn with the grips
};

}  // namespace game
