#pragma once

// Nothing in the game calls them.

#include <string>

#include "engine/base/Log.h"
#include "engine/data/Resources.h"

namespace game {

// Finds the resources that online play has a variant of.
class LoadRecource {
public:
    // The variant for online play among the resources below a path: the first whose name has "Online" in it and ends
    // with the path. Null, with an error in the log, when there is none.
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
