#include "boot/LoadedBundlesInit.h"

#include "content/Announcements.h"
#include "core/iOSManager.h"

namespace game {

void LoadedBundlesInit::Wake() {
    if (!iOSManager::IsIOS()) return;
    gameObject.KeepAcrossScenes();
    Veltro::Services::PSA::Announcements::Initialize(Veltro::Services::PSA::Announcements::ModeType::Production);
}

}  // namespace game
