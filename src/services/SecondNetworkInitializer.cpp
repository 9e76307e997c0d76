#include "services/SecondNetworkInitializer.h"

#include "core/LoggerHelper.h"
#include "engine/platform/Platform.h"

namespace game {

void SecondNetworkInitializer::Start() {
    const std::string appkey = Platform().Setting("secondAdNetworkKey");
    if (appkey.empty()) return;
    const bool isKey = appkey.size() == 64 && appkey.find_first_not_of("0123456789abcdef") == appkey.npos;
    if (isKey)  // the key is a secret, so it is never logged
        LoggerHelper::Log("The second ad network is ready");
    else
        LoggerHelper::LogWarning("secondAdNetworkKey in the settings is no key: it has 64 digits from 0 to f");
}

}  // namespace game
