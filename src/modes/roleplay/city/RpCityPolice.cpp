#include <string>

#include "core/FixedViews.h"
#include "modes/roleplay/city/RpCityScene.h"
#include "modes/roleplay/police/PrisonManager.h"

namespace game::RpCity {

void AddPolice(GameObject& city) {
    GameObject& prison = GetPlace(city, "Prison").gameObject;
    NetworkView& view = prison.AddComponent<NetworkView>();
    view.SetId(FixedView::Prison);
    view.streaming = false;
    prison.AddComponent<PrisonManager>([&](PrisonManager& made) {
        made.exitPoint = GetPlace(city, "Prison/Exit");
        for (int i = 0; i < 3; ++i)
            made.jails.emplace_back().jailTransform = GetPlace(city, "Prison/Cell_" + std::to_string(i));
    });
}

}  // namespace game::RpCity
