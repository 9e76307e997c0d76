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

TEST(PictureCache, ShowsLaterWhatWouldHoldUpTheGame) {
    const TemporaryFolder player;
    TestWorld world(player.path);
    const auto get = [](Color color) {
        return PictureCache::GetSoon("Dog", 2, [=] { return std::make_shared<Texture>(2, 2, color); });
    };
    const TextureRef first = get(Color::Red);
    const uint32_t version = first->Version();
    EXPECT_EQ(first->GetPixel(0, 0), Color::Clear);
    world.RunFrames(1);
    EXPECT_EQ(first->GetPixel(0, 0), Color::Red);
    EXPECT_NE(first->Version(), version) << "its old pixels would be shown";
    EXPECT_EQ(get(Color::Blue)->GetPixel(1, 1), Color::Red) << "kept";
}

}  // namespace
}  // namespace game
