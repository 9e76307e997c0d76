#pragma once

#include <map>
#include <string>

#include "engine/base/Event.h"

namespace engine {

// Settings that the maker of the game can change for all players: texts by key. They arrive some time after Request.
class RemoteSettings {
public:
    Event<> OnUpdated;  // the settings have arrived or changed

    void Request();
    bool IsReady() const { return ready; }
    // Returns `otherwise` until the settings have arrived, and for keys that they don't contain.
    std::string Get(const std::string& key, const std::string& otherwise = "") const;

    // The settings that will arrive, and the real time that this takes.
    std::map<std::string, std::string> values;
    float seconds = 0.5f;

private:
    bool requested = false, ready = false;
};

}  // namespace engine
