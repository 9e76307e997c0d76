#pragma once

#include <utility>
#include <vector>

#include "core/Direction.h"
#include "engine/base/Component.h"

namespace game {

class IKAttachmentsHandler;

// Keeps the targets of the first-person hands on the grips of the weapon that is held, wherever its animation puts
// them.
class IKAttachmentsManager : public Component {
public:
    // A place for a hand: a target on the character, or a grip on a weapon.
    struct IkAttachments {
        Direction side = Direction::left;
        Ref<Transform> attachmet;
        Vector3 defaultPosition;  // of a target, in its parent
    };

    std::vector<IkAttachments> attachments;  // the targets

    // A weapon without grips sends the hands to their places at rest.
    void SetAttachments(const IKAttachmentsHandler* handler);
    void ResetAttaches();

    void Wake() override;
    void Update() override;

private:
    std::vector<std::pair<Ref<Transform>, Ref<Transform>>> attaches;  // target and grip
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
