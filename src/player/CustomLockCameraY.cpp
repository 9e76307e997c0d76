#include "player/CustomLockCameraY.h"

namespace game {

void CustomLockCameraY::LateUpdate() { transform.SetPosition(transform.Position().WithY(m_YPosition)); }

}  // namespace game
