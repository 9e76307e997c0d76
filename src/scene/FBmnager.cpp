#include "scene/FBmnager.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/platform/Platform.h"

namespace game {

static void ReportOpening() {
    Social& social = Platform().social;
    if (social.IsInitialized())
        social.ActivateApp();
    else
        Log::Info("Failed to Initialize the social SDK");
}

void FBmnager::Wake() {
    if (Platform().social.IsInitialized()) return ReportOpening();
    Platform().social.Initialize(ReportOpening, [](bool shown) { Time().SetScale(shown ? 1 : 0); });
}

}  // namespace game
