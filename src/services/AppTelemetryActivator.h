#pragma once

#include "engine/Forward.h"

namespace engine {
class AnalyticsSink;
}

namespace game {

// Starts the service that receives the events of AnalticsManager.
class AppTelemetryActivator {
public:
    static AnalyticsSink& Service();

    static void Activate();
    static bool IsFirstLaunch();  // true until the service has confirmed once that it runs
    static void SaveFirstLaunch();
};

}  // namespace game
