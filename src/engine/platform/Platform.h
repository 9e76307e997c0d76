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

// What a phone and the services on it would give the game. All of it works on this machine alone and does what the
// public fields of each part say; a test sets them directly, a player in the file settings.json
// (see assets/platform/README.md).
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
    // One for each service that the game reports to; made on first use.
    AnalyticsSink& Analytics(const std::string& service) { return sinks[service]; }

    // Addresses, account numbers, keys and tokens that the game needs and that are no part of it. Empty when not set.
    std::string Setting(const std::string& name) const;
    std::map<std::string, std::string> settings;

    // Opens a web page in the system's browser. Answers whether it is a proper http or https address.
    bool OpenLink(const std::string& address);
    const std::vector<std::string>& OpenedLinks() const { return openedLinks; }

    // Whether the system's browser and dialogs are used. Off at first: tests and scripts open none.
    bool usesSystem = false;
    // Shows the player a line that he has to read: what his system lacks.
    std::function<void(const std::string& text)> onTrouble;
    void Tell(const std::string& text);

    // Reads the game's own settings and then the player's, which count more, and gives the device its lasting id.
    void LoadSettings(const std::string& dataFolder);
    // Takes the remote settings from the same files again: the maker may have changed them meanwhile.
    void ReloadRemoteSettings();
    void Configure(std::string_view json);  // throws std::runtime_error that says what is wrong

    // Runs a function in a later frame, after this much real time.
    void After(float seconds, std::function<void()> function);

    void ReadInput() override;

private:
    void TellAddress(const std::string& address);
    // Hands over the text of each file. What it throws is in the log.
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
    std::vector<std::filesystem::path> settingsFiles;  // the later ones count more
};

// The services of the current world.
PlatformServices& Platform();

}  // namespace engine
