#include "world/HellicopterProp.h"

#include "engine/base/Clock.h"
#include "vehicles/craft/FlyController.h"

namespace game {

void HellicopterProp::Start() { flyController = Ref<FlyController>(GetComponentInParent<FlyController>(true)); }

void HellicopterProp::Update() {
    if (!checkFlyController)
        transform.Rotate(axle * (selfPropSpeed * Time().Delta()));
    else if (flyController && flyController->IsManned())
        transform.Rotate(axle * (flyController->propSpeed * Time().Delta()));
}

}  // namespace game
