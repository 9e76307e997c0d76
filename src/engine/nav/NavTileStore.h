#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <deque>
#include <mutex>
#include <optional>
#include <type_traits>
#include <unordered_map>

#include "engine/data/Files.h"
#include "engine/nav/NavTiles.h"

namespace engine::detail {

// A number that is the same for data that consists of the same values.
class Fingerprint {
public:
    template <class T> void Add(const T& value) {
        static_assert(sizeof(T) % sizeof(uint32_t) == 0 && std::is_trivially_copyable_v<T>);
        uint32_t words[sizeof(T) / sizeof(uint32_t)];
        std::memcpy(words, &value, sizeof(T));
        for (const uint32_t word : words) {
            sum = (sum ^ word) * 0x9e3779b97f4a7c15;
            sum ^= sum >> 32;
        }
    }
    uint64_t Sum() const { return sum; }

private:
    uint64_t sum = 0;
};

// Keeps the tiles that were built before, by the fingerprint of everything that they were built from. So the mesh of a
// map is ready when the player comes back to it, also after the next start, and so is a tile that an obstacle has left
// again. May be used on any thread.
class NavTileStore {
public:
    static NavTileStore& Shared();  // shared by all worlds of the process

    // Sets the folder for the tiles of maps. Empty: they are forgotten when the process ends.
    void KeepIn(Files::Path folder);

    std::optional<NavTile> Find(uint64_t key) const;
    void Add(uint64_t key, const NavTile& tile, bool belongsToMap);

private:
    Files::Path FileOf(uint64_t key) const;  // empty: there is no folder

    mutable std::mutex mutex;
    Files::Path folder;
    std::unordered_map<uint64_t, NavTile> latest;  // tiles that are in no file
    std::deque<uint64_t> order;
    int bytes = 0;
};

}  // namespace engine::detail
