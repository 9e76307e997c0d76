#pragma once

// Nothing in the game uses this class.

#include <string>

#include "engine/base/Log.h"
#include "engine/data/Resources.h"

namespace game {

// Finds resources that have a variant for online play.
class LoadRecource {
public:
    // Returns the online variant of a resource: the first one below the path whose name contains "Online" and ends with
    // the path. Returns null, with an error in the log, if there is none.
    template <class T> static engine::Resource<T> LoadOnlineResource(const std::string& path) {
        const auto all = engine::Resources().LoadAll<T>(path);
        engine::Log::Info("resources " + std::to_string(all.size()));
        for (const auto& each : all)
            if (each->name.find("Online") != std::string::npos && each->name.ends_with(path)) return each;
        engine::Log::Error("Online resource not found for path: " + path);
        return nullptr;
    }
};

}  // namespace game
