#include "core/PictureCache.h"

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "support/TestWorld.h"

namespace game {
namespace {

TEST(PictureCache, DrawsWhatWasNotKeptOrIsDamaged) {
    const TemporaryFolder player;
    int drawn = 0;
    const auto get = [&](Color color) {
        return PictureCache::Get("Cat", [&] {
            ++drawn;
            auto picture = std::make_shared<Texture>(4, 4);
            picture->SetPixel(1, 2, color);
            return picture;
        });
    };
    {
        TestWorld world(player.path);
        get(Color::Clear);
        get(Color::Red);
        EXPECT_EQ(drawn, 2) << "an empty picture is no picture";
    }
    TestWorld world(player.path);
    EXPECT_EQ(get(Color::Blue)->GetPixel(1, 2), Color::Red);
    EXPECT_EQ(drawn, 2);
    for (const Files::Path& folder : Files::Folders(player.path / "Cache/Pictures"))
        Files::Write(folder / "Cat.png", "half");
    EXPECT_EQ(get(Color::Blue)->GetPixel(1, 2), Color::Blue);
}

}  // namespace
}  // namespace game
