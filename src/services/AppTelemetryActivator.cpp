#include "services/AppTelemetryActivator.h"

#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"

namespace game {

AnalyticsSink& AppTelemetryActivator::Service() { return Platform().Analytics("telemetry"); }

void AppTelemetryActivator::Activate() {
    AnalyticsSink& service = Service();
    service.OnActivated.Add([] { SaveFirstLaunch(); });
    service.Report("activate", {{"apiKey", Platform().Setting("telemetryKey")},
                                {"firstActivationAsUpdate", !IsFirstLaunch()},
                                {"crashReporting", true},
                                {"nativeCrashReporting", true},
                                {"sessionTimeout", 300},  // seconds
                                {"dataSending", true}});
    service.Activate();
}

bool AppTelemetryActivator::IsFirstLaunch() { return Preferences().GetInt("FirstLaunch") == 0; }
void AppTelemetryActivator::SaveFirstLaunch() { Preferences().SetInt("FirstLaunch", 1); }

}  // namespace game
