#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/World.h"
#include "engine/platform/Ads.h"
#include "engine/platform/Analytics.h"
#include "engine/platform/DebugConsole.h"
#include "engine/platform/Device.h"
#include "engine/platform/Notifications.h"
#include "engine/platform/PackDelivery.h"
#include "engine/platform/Pickers.h"
#include "engine/platform/RemoteSettings.h"
#include "engine/platform/Social.h"
#include "engine/platform/Store.h"

namespace engine {

class ChildProcess;

// Services that a phone would give the game. All of them work on this machine alone, and behave as their public fields
// say. Tests set these fields directly, players in the file settings.json (see assets/platform/README.md).
class PlatformServices : public WorldModule {
public:
    PlatformServices();
    ~PlatformServices() override;

    Device device;
    Ads ads;
    RemoteSettings remoteSettings;
    PackDelivery packs;
    Store store;
    Social social;
    Notifications notifications;
    PushMessages push;
    Pickers pickers;
    DebugConsole console;
    // Returns the sink for the reports to one service; it is created on first use.
    AnalyticsSink& Analytics(const std::string& service) { return sinks[service]; }

    // Returns an address, account number, key or token that is not part of the game. Empty if it isn't set.
    std::string Setting(const std::string& name) const;
    std::map<std::string, std::string> settings;

    // Opens a web page in the system's browser. Returns whether it is a valid http or https address.
    bool OpenLink(const std::string& address);
    const std::vector<std::string>& OpenedLinks() const { return openedLinks; }

    // Whether the browser and the dialogs of the system are used. Off by default, so that tests and scripts open none.
    bool usesSystem = false;
    // Shows the player an important message, such as what the system lacks.
    std::function<void(const std::string& text)> onTrouble;
    void Tell(const std::string& text);

    // Reads the settings shipped with the game, then those of the player, which replace them. Also reads the device's
    // lasting id.
    void LoadSettings(const std::string& dataFolder);
    // Reads the remote settings from the same files again, in case they have changed.
    void ReloadRemoteSettings();
    void Configure(std::string_view json);  // throws std::runtime_error, which says what is wrong

    // Runs a function in a later frame, after this much real time.
    void After(float seconds, std::function<void()> function);

    void ReadInput() override;

private:
    void TellAddress(const std::string& address);
    // Calls `take` with the text of each settings file. Exceptions that it throws are logged.
    void ReadSettings(const std::function<void(const std::string&)>& take) const;

    struct Timer {
        double due;
        std::function<void()> function;
    };
    std::vector<Timer> timers;
    struct Browser {
        std::unique_ptr<ChildProcess> process;
        std::string address;
        double startedAt;
    };
    std::vector<Browser> browsers;
    std::map<std::string, AnalyticsSink> sinks;
    std::vector<std::string> openedLinks;
    std::vector<std::filesystem::path> settingsFiles;  // later files replace the values of earlier ones
};

// The services of the current world.
PlatformServices& Platform();

}  // namespace engine
