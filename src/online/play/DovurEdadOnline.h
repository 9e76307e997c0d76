#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/render/Light.h"

namespace game::TarnwickOnline {

// The map "DovurEdad" is played at night and in fog when friends meet there.
class DovurEdadOnlineVisualSetup : public Component {
public:
    static bool IsTargetOnlineMapLoaded();

    void Start() override { StartRoutine(DarkenMap()); }

private:
    static Routine DarkenMap();
};

// Gives each player on that map a flashlight, which the others also see.
class DovurEdadOnlineFlashlightSync : public Component {
public:
    void LateUpdate() override;

private:
    void AddLight();

    Ref<Light> light;
};

}  // namespace game::TarnwickOnline
