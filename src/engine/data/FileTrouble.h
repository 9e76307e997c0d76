#pragma once

#include <string>
#include <vector>

#include "engine/data/Files.h"

namespace engine {

// What has gone wrong with files, whoever used them and on whatever thread. The folder "Cache" doesn't matter.
struct FileTrouble {
    enum class Kind {
        NotStored,  // the first since something could be stored
        NotRead,    // the first since this file could be read; it is there
        PutAside    // it was damaged
    };

    Kind kind;
    Files::Path path;
    std::string reason;      // the system's
    Files::Path aside = {};  // where the damaged one lies now

    // What nobody has taken yet.
    static std::vector<FileTrouble> TakeAll();
};

}  // namespace engine
