#include <gtest/gtest.h>

#include <set>

#include "catalogue/Catalogue.h"
#include "engine/data/Resources.h"
#include "support/TestWorld.h"

namespace game {
namespace {

TEST(Catalogue, EveryRowBecomesATemplate) {
    TestWorld world;
    std::set<GameObjectType> seen;
    for (const CatalogueChapter& chapter : LoadCatalogue()) {
        for (auto& [type, row] : chapter.rows) {
            const GameObject* made = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            ASSERT_TRUE(made) << row.type;
            EXPECT_EQ(made->name, row.type);
            EXPECT_TRUE(seen.insert(type).second) << row.type << " stands in two chapters";
        }
    }
    for (const LogEntry& entry : world.LogEntries()) EXPECT_EQ(entry.kind, LogKind::Info) << entry.text;
}

TEST(Catalogue, KeepsTheNumbersOfItsTypes) {
    EXPECT_EQ(int(GameObjectType::Piano), 704);
    EXPECT_EQ(int(GameObjectType::StickyRocket), 1203);
    EXPECT_EQ(int(GameObjectType::HuggyWuggyMorph), 1209);
    EXPECT_EQ(AllGameObjectTypes().size(), 622u);
    EXPECT_EQ(NameOf(ChapterType::Magic), "Magic");
    EXPECT_EQ(GameObjectTypeFromName("WhiteCar"), GameObjectType::WhiteCar);
}

}  // namespace
}  // namespace game
