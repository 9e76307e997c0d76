#include "core/Layers.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Model.h"
#include "engine/render/WorldText.h"
#include "modes/roleplay/ATM.h"
#include "modes/roleplay/city/RpCityScene.h"

namespace game::RpCity {

// Adds the cash machines, each with a zone in front of it for the player.
void AddCashMachines(GameObject& city) {
    for (Transform* place : city.GetTransform().Children()) {
        if (!place->Name().starts_with("Atm_")) continue;
        BuildModel("city/cash-machine", place->gameObject);
        GameObject& name = GameObject::Create("Name", place);
        name.GetTransform().SetLocalPose({0, 2, 0.39f}, Quaternion::Euler(0, 180, 0));
        name.AddComponent<WorldText>([](WorldText& text) {
            text.text = "CASH";
            text.lineHeight = 0.3f;
            text.bold = true;
        });
        GameObject& front = GameObject::Create("Front", place);
        front.SetLayer(Layer::IgnoreRaycast);
        auto& zone = front.AddComponent<BoxCollider>();
        zone.SetTrigger(true);
        zone.SetCenter({0, 1, 1.3f});
        zone.SetSize({1.8f, 2, 2});
        place->gameObject.AddComponent<ATM>().zone = zone;
    }
}

}  // namespace game::RpCity
