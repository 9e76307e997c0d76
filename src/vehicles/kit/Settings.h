#pragma once

#include <string>
#include <vector>

#include "engine/base/GameObject.h"

namespace game::Trundor {

enum class MeasurementSystem { KM, Mile };

namespace GameBalance {

struct GameSettings {
    MeasurementSystem EnumMeasurementSystem = MeasurementSystem::KM;
    std::vector<std::string> AvailableVehicles;  // paths of templates, which end in the name of the vehicle
};

struct ResourcesSettings {
    Ref<GameObject> PlayerControllerPrefab, PlayerControllerPrefab_ForMobile;
    Ref<GameObject> DefaultGroundDetection;
};

// The resource "Settings".
struct Settings {
    game::Trundor::GameBalance::GameSettings GameSettings;
    game::Trundor::GameBalance::ResourcesSettings ResourcesSettings;
};

}  // namespace GameBalance

// The settings of the kit; read once a run.
struct B {
    static const GameBalance::Settings& Settings();
    static const GameBalance::GameSettings& GameSettings() { return Settings().GameSettings; }
    static const GameBalance::ResourcesSettings& ResourcesSettings() { return Settings().ResourcesSettings; }
};

}  // namespace game::Trundor
