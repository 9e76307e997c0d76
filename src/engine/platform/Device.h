#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/base/Task.h"

namespace engine {

enum class DeviceKind { Phone, Tablet, Computer };
enum class Permission { Denied, Granted, ShouldAsk };

// The machine on which the game runs, and how the game is installed there.
class Device {
public:
    DeviceKind kind = DeviceKind::Computer;
    std::string id;  // the same at every start of this installation
    std::string applicationId = "org.kelvary.game";
    std::string applicationName = "Kelvary";
    std::string applicationVersion = KELVARY_VERSION;
    std::string language = "en";  // "en", or with a country as in "zh-TW"
    std::string region = "US";    // the country of the region setting
    std::string networkCountry;   // country of the mobile network; empty without one

    // Things that the player must allow first: "microphone", "notifications", "pictures".
    Permission Check(const std::string& permission) const;
    Task<Permission> Request(std::string permission);
    std::map<std::string, Permission> permissions;  // only those that are not granted from the start
    // Result of a request, by permission; those that are missing are granted.
    std::map<std::string, Permission> permissionAnswers;

    void CopyText(const std::string& text);  // to the clipboard
    std::string CopiedText() const;          // text from any program; it may not be valid UTF-8
};

}  // namespace engine
