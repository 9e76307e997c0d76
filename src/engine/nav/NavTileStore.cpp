#include "engine/nav/NavTileStore.h"

#include <recastnavigation/DetourAlloc.h>

#include <cstdio>
#include <fstream>

namespace engine::detail {

namespace {

constexpr int mostBytes = 16 << 20;  // of all tiles in `latest`

NavTile MakeTile(const void* data, size_t size) {
    NavTile tile;
    if (size == 0) return tile;
    tile.data.reset(static_cast<unsigned char*>(dtAlloc(size, DT_ALLOC_PERM)));
    std::memcpy(tile.data.get(), data, size);
    tile.size = int(size);
    return tile;
}

// Shows whether a file was written to its end.
uint64_t Checksum(const char* data, size_t size) {
    Fingerprint print;
    print.Add(uint64_t(size));
    for (size_t i = 0; i < size; i += sizeof(uint64_t)) {
        uint64_t word = 0;
        std::memcpy(&word, data + i, std::min(sizeof(word), size - i));
        print.Add(word);
    }
    return print.Sum();
}

std::optional<NavTile> ReadTile(const Files::Path& file) {
    std::string problem;  // nobody is told: the tile is built anew then
    const auto stored = Files::Read(file, &problem);
    uint64_t sum;
    if (!stored || stored->size() < sizeof(sum)) return {};
    const size_t size = stored->size() - sizeof(sum);
    std::memcpy(&sum, stored->data() + size, sizeof(sum));
    if (sum != Checksum(stored->data(), size)) return {};
    return MakeTile(stored->data(), size);
}

void WriteTile(const Files::Path& file, const NavTile& tile) {
    const char* data = reinterpret_cast<const char*>(tile.data.get());
    const uint64_t sum = Checksum(data, size_t(tile.size));
    std::ofstream stream(file, std::ios::binary);
    stream.write(data, tile.size).write(reinterpret_cast<const char*>(&sum), sizeof(sum));
}

}  // namespace

// Never destroyed: tiles may still be built while the program ends.
NavTileStore& NavTileStore::Shared() {
    static NavTileStore& shared = *new NavTileStore;
    return shared;
}

void NavTileStore::KeepIn(Files::Path newFolder) {
    const std::lock_guard lock(mutex);
    folder = std::move(newFolder);
}

Files::Path NavTileStore::FileOf(uint64_t key) const {
    const std::lock_guard lock(mutex);
    char name[17];
    std::snprintf(name, sizeof(name), "%016llx", static_cast<unsigned long long>(key));
    return folder.empty() ? folder : folder / name;
}

std::optional<NavTile> NavTileStore::Find(uint64_t key) const {
    {
        const std::lock_guard lock(mutex);
        const auto known = latest.find(key);
        if (known != latest.end()) return MakeTile(known->second.data.get(), size_t(known->second.size));
    }
    const Files::Path file = FileOf(key);
    return file.empty() ? std::nullopt : ReadTile(file);
}

void NavTileStore::Add(uint64_t key, const NavTile& tile, bool belongsToMap) {
    const Files::Path file = belongsToMap ? FileOf(key) : Files::Path();
    if (!file.empty()) return WriteTile(file, tile);
    const std::lock_guard lock(mutex);
    if (!latest.try_emplace(key, MakeTile(tile.data.get(), size_t(tile.size))).second) return;
    order.push_back(key);
    for (bytes += tile.size; bytes > mostBytes; order.pop_front()) {
        const auto oldest = latest.find(order.front());
        bytes -= oldest->second.size;
        latest.erase(oldest);
    }
}

}  // namespace engine::detail
