#pragma once

#include "engine/data/Files.h"

namespace engine {

// Locks a file while this object exists. Two games may share a folder: while one holds the lock of a file, the others
// wait before they read and change that file. A thread that holds the lock may take it again. The lock of the coins
// must be taken before any other, as two games that take two locks in different order would block each other.
class FileLock {
public:
    explicit FileLock(const Files::Path& path);
    ~FileLock();
    FileLock(const FileLock&) = delete;

private:
    int descriptor = -1;
    Files::Path held;  // empty if this thread already held the lock
};

}  // namespace engine
