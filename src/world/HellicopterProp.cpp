#include "world/HellicopterProp.h"

#include "engine/base/Clock.h"
#include "engine/render/MeshRenderer.h"
#include "vehicles/craft/FlyController.h"

namespace game {

void HellicopterProp::Start() { flyController = Ref<FlyController>(GetComponentInParent<FlyController>(true)); }

void HellicopterProp::Update() {
    if (!checkFlyController)
        transform.Rotate(axle * (selfPropSpeed * Time().Delta()));
    else if (flyController && flyController->IsManned())
        transform.Rotate(axle * (flyController->propSpeed * Time().Delta()));
}

void HellicopterProp::SpinLooks(GameObject& object, float speed) {
    auto* looks = object.GetComponent<MeshRenderer>();
    if (!looks) return;
    GameObject& funnel = object.AddChild("Funnel");
    auto& copy = funnel.AddComponent<MeshRenderer>();
    copy.mesh = looks->mesh;
    copy.materials = looks->materials;
    DestroyNow(*looks);
    funnel.AddComponent<HellicopterProp>().selfPropSpeed = speed;
}

}  // namespace game
