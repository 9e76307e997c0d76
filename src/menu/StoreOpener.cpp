#include "menu/StoreOpener.h"

#include "engine/net/Web.h"
#include "engine/platform/Platform.h"

namespace game {

void StoreOpener::OpenStorePage(const std::string& packageName) {
    if (Platform().store.OpenPage(packageName)) return;
    const std::string host = Platform().Setting("storeAddress");
    Platform().OpenLink(host + "/store/apps/details?id=" + WebEncode(packageName));
}

}  // namespace game
