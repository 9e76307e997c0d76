#pragma once

#include "engine/data/Files.h"

namespace engine {

// Two games may share a folder. While one holds the lock of a file, the others wait before they read and change it.
// Whoever holds it already may take it again. The lock of the coins is always taken before any other: two games that
// take two locks in different order stop each other.
class FileLock {
public:
    explicit FileLock(const Files::Path& path);
    ~FileLock();
    FileLock(const FileLock&) = delete;

private:
    int descriptor = -1;
    Files::Path held;  // empty when it was held already
};

}  // namespace engine
