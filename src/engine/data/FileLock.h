#pragma once

#include "engine/data/Files.h"

namespace engine {

// Two games may share a folder. While one holds the lock of a file, the others wait before they read and change it.
class FileLock {
public:
    explicit FileLock(const Files::Path& path);
    ~FileLock();
    FileLock(const FileLock&) = delete;

private:
    int descriptor;
};

}  // namespace engine
