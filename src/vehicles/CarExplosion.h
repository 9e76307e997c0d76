#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/render/Material.h"

namespace game {

// The wreck of a vehicle, an inactive object below it. Activating the wreck tears the vehicle apart.
class CarExplosion : public Component {
public:
    std::vector<Ref<Transform>> partsForExplose;
    MaterialRef blackmaterial;
    Ref<GameObject> fireFx;

    void OnEnable() override;

private:
    static constexpr float burningTime = 20;  // seconds

    void ThrowOutPlayer(GameObject& vehicle);
    void FlyApart();
};

}  // namespace game
