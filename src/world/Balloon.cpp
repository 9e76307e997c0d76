#include "world/Balloon.h"

#include "catalogue/InteractableGravyObject.h"

namespace game {

void Balloon::Pop() {
    if (carried) carried->DisconectBallon(*this);
    Destroy(gameObject);
}

}  // namespace game
