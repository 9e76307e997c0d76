/*
 * Names a cache folder after the state of the program and its assets, so that a change to them
 * leads to a new, empty folder.
 */
#include "engine/data/CacheFolder.h"

#include <algorithm>

namespace engine {

static std::string Edition(std::initializer_list<const char*> assets) {
    uint64_t newest = 0, count = 0;
    const auto look = [&](const Files::Path& file) {
        std::error_code problem;
        const auto written = std::filesystem::last_write_time(file, problem);
        if (!problem) newest = std::max(newest, uint64_t(written.time_since_epoch().count()));
        // Counted as well because deleting an older file can leave the newest time as it was.
        ++count;
    };
    look("/proc/self/exe");
    for (const char* folder : assets) {
        std::error_code problem;
        for (auto& file : std::filesystem::recursive_directory_iterator(Files::Asset(folder), problem)) look(file);
    }
    return std::to_string(newest) + "-" + std::to_string(count);
}

Files::Path CacheFolder(const Files::Path& all, std::initializer_list<const char*> assets) {
    const Files::Path folder = all / Edition(assets);
    // Deletes every other listed folder in `all`, so nothing else may be kept there.
    for (const Files::Path& other : Files::Folders(all))
        if (other != folder) Files::Delete(other);
    Files::MakeFolder(folder);
    return folder;
}

}  // namespace engine
