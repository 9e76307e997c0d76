#pragma once

#include <string>
#include <vector>

#include "engine/data/Files.h"

namespace engine {

// A problem with a file, on whatever thread it happened. Problems in the folder "Cache" don't matter and are left out.
struct FileTrouble {
    enum class Kind {
        NotStored,  // only reported again after something could be stored
        NotRead,    // the file exists; only reported again after it could be read
        PutAside    // the file was damaged and has been moved
    };

    Kind kind;
    Files::Path path;
    std::string reason;      // the system's message
    Files::Path aside = {};  // where the damaged file is now

    // Returns the problems since the last call.
    static std::vector<FileTrouble> TakeAll();
};

}  // namespace engine
