/*
 * On waking, activates the "social" analytics sink if it is inactive, then reports
 * "app_activated".
 */
#include "core/scene/FBmnager.h"

#include "engine/platform/Platform.h"

namespace game {

void FBmnager::Wake() {
    AnalyticsSink& social = Platform().Analytics("social");
    if (!social.IsActive()) social.Activate();
    social.Report("app_activated");
}

}  // namespace game
