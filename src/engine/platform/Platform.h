#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/base/World.h"
#include "engine/platform/Ads.h"
#include "engine/platform/Analytics.h"
#include "engine/platform/DebugConsole.h"
#include "engine/platform/Device.h"
#include "engine/platform/Notifications.h"
#include "engine/platform/PackDelivery.h"
#include "engine/platform/Pickers.h"
#include "engine/platform/RemoteSettings.h"
#include "engine/platform/Store.h"

namespace engine {

// What a phone and the services on it would give the game. All of it works on this machine alone and does what the
// public fields of each part say; a test sets them directly, a player in the file settings.json
// (see assets/platform/README.md).
class PlatformServices : public WorldModule {
public:
    PlatformServices();

    Device device;
    Ads ads;
    RemoteSettings remoteSettings;
    PackDelivery packs;
    Store store;
    Notifications notifications;
    PushMessages push;
    Pickers pickers;
    DebugConsole console;
    // One for each service that the game reports to; made on first use.
    AnalyticsSink& Analytics(const std::string& service) { return sinks[service]; }

    // Opens a web page in the system's browser. Only plain http and https addresses are opened; answers whether.
    bool OpenLink(const std::string& address);
    const std::vector<std::string>& OpenedLinks() const { return openedLinks; }

    // Reads the game's own settings and then the player's, which count more, and gives the device its lasting id.
    // Keeps what files it needs in the given folder.
    void LoadSettings(const std::string& dataFolder);
    void Configure(std::string_view json);  // throws std::runtime_error that says what is wrong

    void ReadInput() override;

private:
    std::map<std::string, AnalyticsSink> sinks;
    std::vector<std::string> openedLinks;
    bool opensLinks = false;  // tests open none
};

// The services of the current world.
PlatformServices& Platform();

}  // namespace engine
