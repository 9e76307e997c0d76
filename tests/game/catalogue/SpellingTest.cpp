/*
 * Checks that a misspelt word in the game's data is reported in the log, and that the shipped data
 * has no such mistake. The first test works on a copy of the asset folder: for each row of a table
 * it loads a file as it is, then with one word changed, and compares the errors logged. The second
 * test loads the shipped files themselves and accepts no error.
 */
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
#include "world/MapScenes.h"

// A misspelt word in the game's data does nothing. So the log says which word is wrong, and in which file.

namespace game {
namespace {

// One mistake to try: where it is, how to make it, what to load so that it is noticed, and the
// message expected. `told` is compared as a whole and must be the only error.
struct Slip {
    const char *file, *right, *wrong;  // `wrong` replaces the first `right` in the file
    void (*load)();
    const char* told;
};

// Loads one enemy whose attack is flame breath. The slips that use it expect messages about how
// that move is built, not just about a word in the file.
void LoadFlameThrower() {
    Resources().Load<GameObject>(TemplatePath(ChapterType::Enemies, GameObjectType::ToiletFlameThrower));
}
void LoadWeapons() { Resources().Load<std::vector<WeaponRow>>("weapons/Inventory"); }
void LoadSchool() { Resources().Load<MapData>("maps/School"); }

// Messages come in two forms. One names the file and the unknown word; the other, with a tag such
// as [Moves], names the thing that cannot be built from the value. As the first match in a file is
// replaced, slips whose message names flame breath need that move to hold the first match in
// Powers.json, so reordering that file can break them.
const Slip slips[] = {
    {"catalogue/Vehicles.json", R"("mass")", R"("mas")", [] { LoadCatalogue(); },
     R"(catalogue/Vehicles.json: there is no "mas")"},
    {"catalogue/Vehicles.json", R"("archetype": "vehicle")", R"("archetype": "vehicel")", [] { LoadCatalogue(); },
     "[Catalogue]: WhiteCar: there is no archetype vehicel"},
    {"moves/Powers.json", R"("reach")", R"("raech")", [] { LoadMoves(); }, R"(moves/Powers.json: there is no "raech")"},
    {"moves/Powers.json", R"("kind": "SimpleSuperPower")", R"("kind": "SimpelSuperPower")", LoadFlameThrower,
     "[Moves]: ToiletFlameThrower: there is no kind SimpelSuperPower, which flame breath is"},
    {"moves/Powers.json", R"("pose": "scream")", R"("pose": "scraem")", [] { LoadMoves(); },
     R"(moves/Powers.json: there is no "scraem")"},
    {"moves/Powers.json", R"("at": "head")", R"("at": "haed")", [] { LoadMoves(); },
     R"(moves/Powers.json: there is no "haed")"},
    {"moves/Powers.json", R"(["red", "yellow"])", R"(["red", "yelow"])", [] { LoadMoves(); },
     R"(moves/Powers.json: there is no "yelow")"},
    {"moves/Powers.json", R"("range": "near")", R"("range": "Melee")", LoadFlameThrower,
     "[Moves]: flame breath: a SimpleSuperPower has no range Melee"},
    {"moves/Powers.json", R"("pose": "scream")", R"("pose": "charge")", LoadFlameThrower,
     "[Moves]: flame breath: a SimpleSuperPower never strikes with the pose charge"},
    {"weapons/Inventory.json", R"("hold": "pistol")", R"("hold": "pistoll")", LoadWeapons,
     R"(weapons/Inventory.json: there is no "pistoll")"},
    {"weapons/Inventory.json", R"("tool": "GravityGun")", R"("tool": "GravyGun")", LoadWeapons,
     R"(weapons/Inventory.json: there is no "GravyGun")"},
    {"weapons/Inventory.json", R"("main": "teal")", R"("main": "tael")", LoadWeapons,
     R"(weapons/Inventory.json: there is no "tael")"},
    {"weapons/Inventory.json", R"("magazine")", R"("magasine")", LoadWeapons,
     R"(weapons/Inventory.json: there is no "magasine")"},
    {"vehicles/handling.json", R"("topSpeed")", R"("topspeed")",
     [] { Resources().Load<HandlingTable>("vehicles/handling"); }, R"(vehicles/handling.json: there is no "topspeed")"},
    {"maps/School.json", R"("school-gym")", R"("school-gmy")", LoadSchool,
     R"(maps/School.json: there is no "school-gmy")"},
    {"maps/School.json", R"("group": "swing")", R"("group": "swign")", LoadSchool,
     R"(maps/School.json: there is no "swign")"},
    {"maps/School.json", R"("SchoolBus")", R"("ShcoolBus")", LoadSchool,
     R"(maps/School.json: there is no "ShcoolBus")"},
    {"maps/School.json", R"("pattern": "tiles")", R"("pattern": "tlies")", LoadSchool,
     R"(maps/School.json: there is no "tlies")"},
    {"maps/School.json", R"("color": "grass-")", R"("color": "gras-")", LoadSchool,
     R"(maps/School.json: there is no "gras-")"},
    {"maps/School.json", R"("main": "yellow+")", R"("main": "yelow+")", LoadSchool,
     R"(maps/School.json: there is no "yelow+")"},
    {"maps/Flatgrass.json", R"("hillHeight")", R"("hilHeight")", [] { Resources().Load<MapData>("maps/Flatgrass"); },
     R"(maps/Flatgrass.json: there is no "hilHeight")"},
};

TEST(Spelling, OfTheGamesOwnDataIsCheckedByTheLog) {
    const TemporaryFolder data;
    // The mistakes are written into this copy, so the game's own files stay untouched.
    std::filesystem::copy(Files::Asset(), data.path, std::filesystem::copy_options::recursive);
    for (const Slip& slip : slips) {
        SCOPED_TRACE(slip.told);
        // The text comes from the shipped file, not from the copy, which an earlier slip may have
        // changed.
        const std::string before = *Files::Read(Files::Asset(slip.file));
        std::string after = before;
        const size_t at = after.find(slip.right);
        // When the data no longer holds the expected text, the test stops here, since a slip that
        // changes nothing would prove nothing.
        ASSERT_NE(at, after.npos);
        after.replace(at, std::string_view(slip.right).size(), slip.wrong);
        // The right spelling goes first and must log no error, which shows that the error of the
        // second pass comes from the changed word.
        for (const bool misspelt : {false, true}) {
            // Each pass has its own world, because errors left from the pass before would spoil
            // the exact comparison.
            TestWorld world;
            Resources().ReadFrom(data.path);
            ASSERT_TRUE(Files::Write(data.path / slip.file, misspelt ? after : before));
            slip.load();
            std::vector<std::string> told;
            for (const LogEntry& entry : world.LogEntries())
                if (entry.kind >= LogKind::Error) told.push_back(entry.text);
            // Comparing the whole list also catches a mistake that is reported twice or that
            // causes further errors.
            EXPECT_EQ(told, misspelt ? std::vector<std::string>{slip.told} : std::vector<std::string>());
        }
        // The next slip may be in another file, and then nothing else would put this one right
        // again.
        Files::Write(data.path / slip.file, before);
    }
}

TEST(Spelling, IsRightInAllThatIsShipped) {
    TestWorld world;
    LoadCatalogue();
    LoadMoves();
    LoadWeapons();
    for (const std::string& map : MapScenes()) EXPECT_TRUE(Resources().Load<MapData>("maps/" + map)) << map;
    // An empty result would log no error, so a folder that is missing or has moved is caught by
    // asking for at least one entry.
    EXPECT_FALSE(Resources().LoadAll<MapData::Group>("maps/groups").empty());
    EXPECT_FALSE(Resources().LoadAll<HouseData>("maps/houses").empty());
    // Warnings are let through; what counts starts at LogKind::Error.
    for (const LogEntry& entry : world.LogEntries()) EXPECT_LT(entry.kind, LogKind::Error) << entry.text;
}

}  // namespace
}  // namespace game
