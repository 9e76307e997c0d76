#pragma once

#include <map>
#include <string>

#include "engine/base/Event.h"

namespace engine {

// Settings that the maker can change for everybody: texts by key. They arrive some time after the request.
class RemoteSettings {
public:
    Event<> OnUpdated;  // they arrived, or changed

    void Request();
    bool IsReady() const { return ready; }
    // The setting's text; the other text while they have not arrived or when there is none.
    std::string Get(const std::string& key, const std::string& otherwise = "") const;

    // What the stand-in will deliver, and how long that takes in real time.
    std::map<std::string, std::string> values;
    float seconds = 0.5f;

private:
    bool requested = false, ready = false;
};

}  // namespace engine
