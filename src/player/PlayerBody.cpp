#include "player/PlayerBody.h"

#include "core/Layers.h"
#include "engine/base/Component.h"

namespace game {

bool PlayerBody::IsHitAt(const GameObject& part) const {
    return part.Layer() == Layer::Character || part.Layer() == Layer::Local || part.Tag() == "BodyPart";
}

PlayerBody* PlayerBody::Above(const Component& touched) { return touched.GetComponentInParent<PlayerBody>(true); }

}  // namespace game
