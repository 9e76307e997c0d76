#pragma once

#include <optional>
#include <string>
#include <utility>

#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace engine {

// The state in which a stored file was found.
enum class Found {
    Whole,
    Missing,     // there is no file, or it is empty
    Unreadable,  // the file exists but can't be read now; it must not be overwritten until it can
    Damaged      // the contents make no sense; the file is set aside before a new one is written
};

// The result of changing something that is stored.
enum class Storing {
    Done,
    Unneeded,  // the change was there already, perhaps from another game of this player
    Failed     // nothing was changed
};

// Reads a record from a file. `record` is only changed if the file is found whole.
template <class Format, class T> Found ReadRecord(const Files::Path& path, T& record, std::string& problem) {
    const auto text = Files::Read(path, &problem);
    if (!text) return problem.empty() ? Found::Missing : Found::Unreadable;
    auto read = Format::template Read<T>(*text, &problem);
    if (!read) return problem.empty() ? Found::Missing : Found::Damaged;
    record = std::move(*read);
    return Found::Whole;
}

}  // namespace engine
