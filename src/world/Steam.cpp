#include "world/Steam.h"

#include "engine/base/Transform.h"

namespace game {

void TurnToSteam(GameObject& flames, Ref<GameObject>& steam) {
    Transform& fire = flames.GetTransform();
    if (!steam && fire.ChildCount() > 0) steam = fire.Child(0).gameObject;
    if (steam) {
        // Otherwise the steam would disappear with the fire.
        if (steam->GetTransform().Parent() == &fire) steam->GetTransform().SetParent(fire.Parent());
        steam->SetActive(false);  // the steam may still be active from the last time
        steam->SetActive(true);
    }
    flames.SetActive(false);
}

}  // namespace game
