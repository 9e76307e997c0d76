#pragma once

#include <optional>
#include <string>
#include <utility>

#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace engine {

// How something that is stored was found.
enum class Found {
    Whole,
    Missing,     // or empty
    Unreadable,  // it is there, and another time it may be read: until then nothing may be written over it
    Damaged      // it was read and makes no sense: it is put aside before anything takes its place
};

// What became of a change to something that is stored.
enum class Storing {
    Done,
    Unneeded,  // it is so already: perhaps another game of this player was faster
    Failed     // all is as it was
};

// `record` keeps what it holds unless it is found whole.
template <class Format, class T> Found ReadRecord(const Files::Path& path, T& record, std::string& problem) {
    const auto text = Files::Read(path, &problem);
    if (!text) return problem.empty() ? Found::Missing : Found::Unreadable;
    auto read = Format::template Read<T>(*text, &problem);
    if (!read) return problem.empty() ? Found::Missing : Found::Damaged;
    record = std::move(*read);
    return Found::Whole;
}

}  // namespace engine
