#include <gtest/gtest.h>

#include <filesystem>
#include <string>
#include <vector>

#include "actors/Moves.h"
#include "catalogue/Catalogue.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "support/TestWorld.h"
#include "vehicles/Handling.h"
#include "weapons/WeaponBuilder.h"
#include "world/MapData.h"

// Whoever adds a line to the game's data is told what he misspelt, and where. A word that nobody knows does nothing.

namespace game {
namespace {

struct Slip {
    const char *file, *right, *wrong;  // the first of them in the file
    void (*load)();
    const char* told;
};

const Slip slips[] = {
    {"catalogue/Vehicles.json", R"("mass")", R"("mas")", [] { LoadCatalogue(); },
     R"(catalogue/Vehicles.json: there is no "mas")"},
    {"catalogue/Vehicles.json", R"("archetype": "vehicle")", R"("archetype": "vehicel")", [] { LoadCatalogue(); },
     "[Catalogue]: WhiteCar: there is no archetype vehicel"},
    {"moves/Powers.json", R"("reach")", R"("raech")", [] { LoadMoves(); }, R"(moves/Powers.json: there is no "raech")"},
    {"moves/Powers.json", R"("kind": "SimpleSuperPower")", R"("kind": "SimpelSuperPower")",
     [] { Resources().Load<GameObject>(TemplatePath(ChapterType::Enemies, GameObjectType::ToiletFlameThrower)); },
     "[Moves]: ToiletFlameThrower: there is no kind SimpelSuperPower, which flame breath is"},
    {"weapons/Inventory.json", R"("magazine")", R"("magasine")",
     [] { Resources().Load<std::vector<WeaponRow>>("weapons/Inventory"); },
     R"(weapons/Inventory.json: there is no "magasine")"},
    {"vehicles/handling.json", R"("topSpeed")", R"("topspeed")",
     [] { Resources().Load<HandlingTable>("vehicles/handling"); }, R"(vehicles/handling.json: there is no "topspeed")"},
    {"maps/Flatgrass.json", R"("hillHeight")", R"("hilHeight")", [] { Resources().Load<MapData>("maps/Flatgrass"); },
     R"(maps/Flatgrass.json: there is no "hilHeight")"},
};

TEST(Spelling, OfTheGamesOwnDataIsCheckedByTheLog) {
    const TemporaryFolder data;
    std::filesystem::copy(Files::Asset(), data.path, std::filesystem::copy_options::recursive);
    for (const Slip& slip : slips) {
        SCOPED_TRACE(slip.told);
        const std::string before = *Files::Read(Files::Asset(slip.file));
        std::string after = before;
        const size_t at = after.find(slip.right);
        ASSERT_NE(at, after.npos);
        after.replace(at, std::string_view(slip.right).size(), slip.wrong);
        for (const bool misspelt : {false, true}) {
            TestWorld world;
            Resources().ReadFrom(data.path);
            ASSERT_TRUE(Files::Write(data.path / slip.file, misspelt ? after : before));
            slip.load();
            std::vector<std::string> told;
            for (const LogEntry& entry : world.LogEntries())
                if (entry.kind >= LogKind::Error) told.push_back(entry.text);
            EXPECT_EQ(told, misspelt ? std::vector<std::string>{slip.told} : std::vector<std::string>());
        }
        Files::Write(data.path / slip.file, before);
    }
}

}  // namespace
}  // namespace game
