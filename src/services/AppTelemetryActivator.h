#pragma once

#include "engine/Forward.h"

namespace engine {
class AnalyticsSink;
}

namespace game {

// Starts the service that takes the events of AnalticsManager.
class AppTelemetryActivator {
public:
    static AnalyticsSink& Service();

    static void Activate();
    static bool IsFirstLaunch();  // the service never confirmed that it runs
    static void SaveFirstLaunch();
};

}  // namespace game
