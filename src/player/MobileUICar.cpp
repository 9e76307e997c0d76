#include "player/MobileUICar.h"

namespace game {

void MobileUICar::Show(bool allowNitro) {
    gameObject.SetActive(true);
    if (_nitroButton) _nitroButton->SetActive(allowNitro);
}

}  // namespace game
