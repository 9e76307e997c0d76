#pragma once

#include <initializer_list>

#include "engine/data/Files.h"

namespace engine {

// Within this folder, one for what can always be made anew, and must be when the program has changed or a file in one
// of these folders of assets. What was kept there before is removed then.
Files::Path CacheFolder(const Files::Path& all, std::initializer_list<const char*> assets = {});

}  // namespace engine
