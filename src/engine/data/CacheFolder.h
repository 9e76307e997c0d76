#pragma once

#include <initializer_list>

#include "engine/data/Files.h"

namespace engine {

// Returns a folder within `all` for data that can be made again at any time. It is a new one whenever the program or a
// file in one of the folders `assets` has changed; the old one is deleted then.
Files::Path CacheFolder(const Files::Path& all, std::initializer_list<const char*> assets = {});

}  // namespace engine
