#include "player/PlayerBody.h"

#include "engine/base/Component.h"

namespace game {

PlayerBody* PlayerBody::Above(const Component& touched) { return touched.GetComponentInParent<PlayerBody>(true); }

}  // namespace game
