#include "player/PlayerBody.h"

#include "core/Layers.h"
#include "engine/base/Component.h"
#include "player/CharacterHealth.h"

namespace game {

bool PlayerBody::IsHitAt(const GameObject& part) const {
    return part.Layer() == Layer::Character || part.Layer() == Layer::Local || part.Tag() == "BodyPart";
}

PlayerBody* PlayerBody::Above(const Component& touched) { return touched.GetComponentInParent<PlayerBody>(true); }

Transform* PlayerBody::StruckAt(const Component& touched) {
    if (PlayerBody* player = touched.GetComponentInParent<PlayerBody>()) return &player->TargetTransform();
    const auto* manned = touched.GetComponentInParent<CharacterHealth>();
    return manned ? &manned->transform : nullptr;
}

}  // namespace game
