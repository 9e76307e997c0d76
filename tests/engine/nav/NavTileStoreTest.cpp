#include "engine/nav/NavTileStore.h"

#include <gtest/gtest.h>
#include <recastnavigation/DetourAlloc.h>

#include "support/TestWorld.h"

using namespace engine;
using detail::NavTile, detail::NavTileStore;

static NavTile TileOf(std::string_view bytes) {
    NavTile tile;
    tile.data.reset(static_cast<unsigned char*>(dtAlloc(bytes.size(), DT_ALLOC_PERM)));
    std::copy(bytes.begin(), bytes.end(), tile.data.get());
    tile.size = int(bytes.size());
    return tile;
}

// A game that was killed while writing leaves half a tile behind. It must not be loaded, as the path finder doesn't
// check its tiles.
TEST(NavTileStore, FindsWholeTilesOnly) {
    const TemporaryFolder folder;
    NavTileStore store;
    store.KeepIn(folder.path);
    store.Add(1, TileOf("ground to walk on"), true);
    store.Add(2, {}, true);  // a tile without ground to walk on

    NavTileStore next;
    next.KeepIn(folder.path);
    const auto whole = next.Find(1), none = next.Find(2);
    ASSERT_TRUE(whole && none);
    EXPECT_EQ(std::string(whole->data.get(), whole->data.get() + whole->size), "ground to walk on");
    EXPECT_EQ(none->size, 0);

    for (auto& file : std::filesystem::directory_iterator(folder.path))
        std::filesystem::resize_file(file, std::filesystem::file_size(file) - 3);
    EXPECT_FALSE(next.Find(1));
    EXPECT_FALSE(next.Find(2));
}
