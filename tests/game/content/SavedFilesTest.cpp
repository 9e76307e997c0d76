#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <ctime>
#include <fstream>
#include <random>

#include "catalogue/MainKelvaryPanel.h"
#include "content/SaveManager.h"
#include "content/SaveObject.h"
#include "content/SavePresetsManager.h"
#include "content/SaveReader.h"
#include "content/Spawner.h"
#include "content/StoredPicture.h"
#include "core/Layers.h"
#include "core/RecordFile.h"
#include "engine/base/Log.h"
#include "engine/data/Base64.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"
#include "game/catalogue/BuilderScene.h"
#include "support/FreshProcess.h"

namespace game {
namespace {

Files::Path Fixture(const char* name) { return Files::Asset().parent_path() / "tests/game/content/files" / name; }

// The screen of the saved maps, as the main menu has it.
SavePresetsManager& OpenScreen() {
    GetScenes().LoadNow("MainMenu");
    auto& screen = *FindComponent<SavePresetsManager>(true);
    screen.gameObject.SetActive(true);
    return screen;
}

// A map in which every part carries the number of its version, so that a mixture of two versions is noticed.
SaveData Version(int number) {
    SaveData save;
    save.mapName = "Flatgrass";
    save.id = number;
    save.savedObjects.resize(size_t(6 + number % 10));
    for (AbstractSavedObject& object : save.savedObjects) object.position.x = float(number);
    return save;
}
// Stores this many maps, whose dates have another order than their names.
void StoreMaps(int count) {
    for (int i = 0; i < count; ++i) {
        SaveData save = Version(i);
        save.presetName = "Map " + std::to_string(i);
        save.date = "2025-01-" + std::to_string(10 + i % 20) + " 10:00:" + std::to_string(10 + i) + "Z";
        const Files::Path maps = SaveManager::GetPathByType(ServerSaveTypes::MapSave);
        ASSERT_TRUE(Files::Write(maps / (save.presetName + ".json"), PlainJson::Write(save)));
    }
}
bool IsWhole(const SaveData& save) {
    return save.savedObjects.size() == size_t(6 + save.id % 10) &&
           std::ranges::all_of(save.savedObjects, [&](const auto& each) { return each.position.x == float(save.id); });
}

// The game of one player. For ever it overwrites his map, renames it, imports a file and deletes that again.
[[noreturn]] void Play(SavePresetsManager& screen, const Files::Path& folder, int number, std::atomic<int>& rounds) {
    Log::PrintFrom(LogKind(100));
    Files::SetRoot(folder);
    const Files::Path maps = SaveManager::GetPathByType(ServerSaveTypes::MapSave), guest = maps / "Guest.json";
    for (const Files::Path& file : Files::List(maps)) screen.AddPresetToList(file.string(), ServerSaveTypes::MapSave);
    for (;; ++number, ++rounds) {
        for (const auto& preset : SavePresetsManager::Presets(screen.presets)) {
            if (preset->path == guest) {
                Files::Write(folder / "picked/Guest.json", *Files::Read(guest));
                screen.DeletePreset(preset);
            } else {
                Files::Write(preset->path, PlainJson::Write(Version(number)));
                preset->LoadData(preset->path);
                preset->Rename(number % 2 ? "Town" : "Village");
            }
        }
        screen.ImportFile(folder / "picked/Guest.json");
    }
}

// A folder in the computer's memory if possible, as disks take longer for one file than all the rest takes.
class QuickFolder {
public:
    const Files::Path path =
        (Files::Exists("/dev/shm") ? Files::Path("/dev/shm") : Files::Root()) / ("kelvary-" + std::to_string(getpid()));
    ~QuickFolder() { Files::Delete(path); }
};

TEST(SavedFiles, AreOldOrNewButWholeWhenTheGameIsKilled) {
    if (!IsFreshProcess()) return;
    TestWorld world;
    const QuickFolder folder;
    // Has no more than the test needs, as starting a copy of a whole game takes long.
    auto& screen = GameObject::Create("Screen").AddComponent<SavePresetsManager>([](SavePresetsManager& made) {
        made.presetsContent = GameObject::Create("Maps").GetTransform();
        made.kelvaryContent = GameObject::Create("Compositions").GetTransform();
        GameObject& preset = GameObject::CreateTemplate("Preset");
        preset.AddComponent<SavePreset>();
        made.presetsPrefab = preset;
    });
    world.RunFrames(2);
    auto* rounds =
        static_cast<std::atomic<int>*>(mmap(nullptr, 4096, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    ASSERT_NE(rounds, MAP_FAILED);
    constexpr int players = 8, kills = 32;  // one game at a time, as other tests need the processors, too
    std::minstd_rand random(5);
    for (int player = 0; player < players; ++player) {
        const Files::Path own = folder.path / std::to_string(player);
        ASSERT_TRUE(Files::Write(own / "Saves/Town.json", PlainJson::Write(Version(0))));
        ASSERT_TRUE(Files::Write(own / "picked/Guest.json", PlainJson::Write(Version(7))));
        int64_t newest = 0;
        for (int kill = 0; kill < kills; ++kill) {
            *rounds = 0;
            const pid_t game = fork();
            ASSERT_GE(game, 0);
            if (game == 0) Play(screen, own, int(newest) + 1, *rounds);
            int wait = 0;  // tenths of a millisecond
            for (; wait < 50000 && *rounds == 0; ++wait) usleep(100);
            usleep(useconds_t(random() % (100 * wait + 1)));  // kills the game somewhere in the next round
            ::kill(game, SIGKILL);
            waitpid(game, nullptr, 0);

            int towns = 0, guests = Files::Exists(own / "picked/Guest.json");
            for (const Files::Path& file : Files::List(own / "Saves")) {
                const auto save = RecordFile::Load<SaveData>(file);
                ASSERT_TRUE(save && IsWhole(*save)) << file << " after " << kill;
                (file.stem() == "Guest" ? guests : towns) += 1;
                if (file.stem() != "Guest") newest = std::max(newest, save->id);
            }
            ASSERT_GE(towns, 1) << "the map is lost after " << kill;
            ASSERT_GE(guests, 1) << "what was picked is lost after " << kill;
        }
        EXPECT_GE(newest, kills);
        Files::SetRoot(own);  // as the next start does
        for (const auto& entry : std::filesystem::directory_iterator(own / "Saves"))
            EXPECT_NE(entry.path().filename().string()[0], '.') << "left behind: " << entry.path();
    }
}

TEST(SavedFiles, WithoutAnyThereIsNothingToLoadRenameOrDelete) {
    TestWorld world;
    Preferences().SetInt("AgePopup_AgeSaved", 1);
    SavePresetsManager& screen = OpenScreen();
    world.RunRealSeconds(1.5);
    const auto& buttons = screen.buttonsForSelected;
    ASSERT_EQ(buttons.size(), 5u);
    for (const auto& button : buttons) EXPECT_FALSE(button->Interactable()) << button->Name();
    Files::Write(SaveManager::GetPathByType(ServerSaveTypes::MapSave) / "Town.json", PlainJson::Write(Version(1)));
    screen.AddPresetToList("Town.json", ServerSaveTypes::MapSave);
    for (const auto& button : buttons) EXPECT_TRUE(button->Interactable()) << button->Name();
}

TEST(SavedFiles, TheSelectedOneIsInSightAmongThirty) {
    TestWorld world;
    Preferences().SetInt("AgePopup_AgeSaved", 1);
    const Files::Path maps = SaveManager::GetPathByType(ServerSaveTypes::MapSave);
    StoreMaps(30);
    SavePresetsManager& screen = OpenScreen();
    const auto expectInSight = [&](const char* after) {
        world.RunRealSeconds(1);
        ASSERT_TRUE(screen.selectedPresset) << after;
        const auto& item = *screen.selectedPresset->GetComponent<CanvasRect>();
        Vector3 corners[4];
        item.GetWorldCorners(corners);
        const auto* view = screen.scrollRect->GetComponent<CanvasRect>();
        for (const int corner : {0, 2})
            EXPECT_TRUE(
                view->ContainsScreenPoint(Vector2(Vector3::Lerp(corners[corner], item.transform.Position(), 0.02f))))
                << after;
    };
    expectInSight("opening");
    EXPECT_EQ(screen.selectedPresset, screen.presets.back()) << "the newest";
    for (int i = 0; i < 3; ++i) {
        screen.DeleteSelectedPreset();
        expectInSight("a deletion");
    }
    screen.scrollRect->SetPosition({0, 1});
    screen.AskForName();
    screen.renameField->SetText("Another");
    screen.RenameSelected();
    expectInSight("another name");
    EXPECT_TRUE(Files::Exists(maps / "Another.json"));
    Platform().pickers.answer = (Files::Root() / "Exported.json").string();
    screen.Export();
    expectInSight("an export");
    EXPECT_EQ(Files::Read(Platform().pickers.answer), Files::Read(maps / "Another.json"));
    screen.scrollRect->SetPosition({0, 1});
    screen.Import();
    expectInSight("an import");
    EXPECT_EQ(screen.selectedPresset->fileName, "Exported.json");
    screen.OpenTab("kelvary");
    world.RunFrames(2);
    screen.OpenTab("saves");
    expectInSight("another tab");
    EXPECT_EQ(screen.presets.size(), 28u);
}

TEST(SavedFiles, AreLoadedAndRenamedAsAnotherGameHasSavedThemSince) {
    TestWorld world;
    StoreMaps(1);
    SavePresetsManager& screen = OpenScreen();
    world.RunFrames(10);
    ASSERT_TRUE(screen.selectedPresset);
    const auto saveElsewhere = [&](int version) {
        Files::Write(screen.selectedPresset->path, PlainJson::Write(Version(version)));
    };
    saveElsewhere(7);
    screen.ClickLoad();
    EXPECT_EQ(screen.selectedPresset->loadedData.id, 7);
    saveElsewhere(8);
    screen.renameField->SetText("Another");
    screen.RenameSelected();
    const auto renamed = RecordFile::Load<SaveData>(screen.selectedPresset->path);
    ASSERT_TRUE(renamed);
    EXPECT_EQ(renamed->presetName, "Another");
    EXPECT_EQ(renamed->id, 8);
}

TEST(SavedFiles, OfALongListCanBeSelectedBeforeAllAreThere) {
    TestWorld world;
    Preferences().SetInt("AgePopup_AgeSaved", 1);
    StoreMaps(40);
    SavePresetsManager& screen = OpenScreen();
    world.RunFrames(10);
    ASSERT_GT(screen.presets.size(), 3u);
    const Ref<SavePreset> chosen = screen.presets[1];
    chosen->LoadSave();
    world.RunFrames(10);
    EXPECT_EQ(screen.selectedPresset, chosen) << "he may be about to delete it";
    screen.gameObject.SetActive(false);
    world.RunFrames(5);
    ASSERT_LT(screen.presets.size(), 40u);
    screen.gameObject.SetActive(true);
    world.RunFrames(60);
    EXPECT_EQ(screen.presets.size(), 40u) << "closed and opened again";
    EXPECT_EQ(screen.selectedPresset, screen.presets.back()) << "the newest";
    for (int i = 0; i < 3; ++i) {
        const Ref<SavePreset> old = screen.presets[4], next = screen.presets[5];
        const Files::Path file = old->path;
        old->LoadSave();
        screen.DeleteSelectedPreset();
        EXPECT_FALSE(Files::Exists(file));
        EXPECT_EQ(screen.selectedPresset, next) << "the next press must not delete the newest";
        world.RunRealSeconds(1);
    }
}

TEST(SavedFiles, ALongListStaysWhereThePlayerHasScrolledIt) {
    TestWorld world;
    Preferences().SetInt("AgePopup_AgeSaved", 1);
    StoreMaps(60);
    SavePresetsManager& screen = OpenScreen();
    world.RunFrames(40);
    ASSERT_LT(screen.presets.size(), 60u);
    const auto& list = *screen.scrollRect;
    screen.scrollRect->SetPosition({0, 0.5f});
    const Vector2 place = list.content->AnchoredPosition();
    EXPECT_GT(place.y, 0);
    world.RunFrames(60);
    EXPECT_EQ(screen.presets.size(), 60u);
    EXPECT_EQ(list.content->AnchoredPosition(), place);
    EXPECT_FALSE(screen.selectedPresset) << "he would delete one that he does not see";
}

// Compositions that the player has built are in the catalogue as soon as they are stored, also the first one.
TEST(SavedFiles, BuiltThingsAreInTheCatalogueAtOnce) {
    BuilderScene scene;
    auto& catalogue = *FindComponent<MainKelvaryPanel>(true);
    auto& screen = *FindComponent<SavePresetsManager>(true);
    const auto shown = [&] {
        catalogue.Show();
        scene.RunRealSeconds(1);
        std::string names;
        const Chapter& tab = *catalogue.FindChapter(ChapterType::MyContent);
        for (const auto* item : tab.content->GetComponentsInChildren<ChooseButton>(true)) names += item->Name() + " ";
        EXPECT_EQ(tab.button->gameObject.ActiveSelf(), !names.empty());
        catalogue.Hide();
        return names;
    };
    EXPECT_EQ(shown(), "");
    const auto import = [&] {
        const Files::Path picked = Files::Root() / "picked/Cart.json";
        Files::Write(picked, *Files::Read(Fixture("composition.json")));
        EXPECT_TRUE(screen.ImportFile(picked));
    };
    screen.gameObject.SetActive(true);
    import();
    EXPECT_EQ(shown(), "Cart ");
    for (const char* name : {"Wagon", "Cart"}) {
        screen.renameField->SetText(name);
        screen.RenameSelected();
        EXPECT_EQ(shown(), name + std::string(" "));
    }
    screen.DeletePreset(screen.selectedPresset);
    EXPECT_EQ(shown(), "");
    import();
    EXPECT_EQ(shown(), "Cart ");
}

// A file that cannot be read is passed over, with one line in the log.
TEST(SavedFiles, ThatAreDamagedDoNotHideTheOthers) {
    const std::string good = *Files::Read(Fixture("map.json"));
    std::string deep = R"({"mapName":"Flatgrass","savedObjects":[)", nested;
    for (int i = 0; i < 100000; ++i) nested += R"({"abstractNestedObjects":[)";
    const std::pair<const char*, std::string> broken[] = {
        {"empty", ""},
        {"cut off", good.substr(0, good.size() / 2)},
        {"zeros", std::string(5000, '\0')},
        {"picture", "\x89PNG\r\n\x1a\n" + std::string(300, '\xee')},
        {"list", "[1, 2, 3]"},
        {"text", "\"Flatgrass\""},
        {"other kinds", R"({"mapName": 5, "savedObjects": "many"})"},
        {"deep", deep + nested},
        {"deeper", std::string(3000000, '[')},
    };
    TestWorld world;
    const Files::Path maps = SaveManager::GetPathByType(ServerSaveTypes::MapSave);
    const Files::Path compositions = SaveManager::GetPathByType(ServerSaveTypes::KelvarySave);
    for (const auto& [name, text] : broken)
        for (const Files::Path& folder : {maps, compositions})
            ASSERT_TRUE(Files::Write(folder / (std::string(name) + ".json"), text));
    Files::MakeFolder(maps / "folder.json");
    ASSERT_TRUE(Files::Write(maps / "map.json", good));
    ASSERT_TRUE(Files::Write(compositions / "composition.json", *Files::Read(Fixture("composition.json"))));
    SavePresetsManager& screen = OpenScreen();
    world.RunRealSeconds(1);
    EXPECT_EQ(screen.presets.size(), 1u);
    EXPECT_EQ(screen.kelvaryPresets.size(), 1u);
    for (const auto& [name, text] : broken) {
        const auto lines = std::ranges::count_if(world.LogEntries(), [&](const auto& entry) {
            return entry.text.find(std::string(name) + ".json") != std::string::npos;
        });
        EXPECT_EQ(lines, 2) << name << ": one line for each of the two files";
    }
}

TEST(SavedFiles, AListWithNothingButADamagedMapIsNotEmpty) {
    TestWorld world;
    const Files::Path town = SaveManager::GetPathByType(ServerSaveTypes::MapSave) / "Town.json";
    Files::Write(town, "{");
    SavePresetsManager& screen = OpenScreen();
    const auto shown = [&] {
        world.RunRealSeconds(0.5);
        std::string names;
        for (const Text* text : screen.presetsContent->gameObject.GetComponentsInChildren<Text>())
            if (text->Name() == "Name") names += text->GetText() + ";";
        return names + (screen.emptyNotice->ActiveInHierarchy() ? "empty" : "");
    };
    EXPECT_EQ(shown(), "Town can't be opened;");
    screen.OpenTab("kelvary");
    EXPECT_TRUE(screen.emptyNotice->ActiveInHierarchy());
    screen.OpenTab("saves");
    SaveData anew = Version(1);
    anew.presetName = "Town";
    Files::Write(town, PlainJson::Write(anew));
    screen.AddPresetToList("Town.json", ServerSaveTypes::MapSave);
    EXPECT_EQ(shown(), "Town;");
    screen.DeleteSelectedPreset();
    EXPECT_EQ(shown(), "empty");
    for (const auto& [text, name] :
         {std::pair(std::string("{"), "Town can't be opened;"), {PlainJson::Write(anew), "Town;"}}) {
        Files::Write(town, text);
        screen.gameObject.SetActive(false);
        screen.gameObject.SetActive(true);
        EXPECT_EQ(shown(), name) << "the screen is opened again";
    }
}

// The most memory in megabytes that the process has used since the last call with `anew`.
int MostMemory(bool anew = false) {
    if (anew) std::ofstream("/proc/self/clear_refs") << 5;
    std::ifstream status("/proc/self/status");
    std::string word;
    while (status >> word && word != "VmHWM:") {}
    int kilobytes = 0;
    status >> kilobytes;
    return kilobytes / 1024;
}

#ifdef __SANITIZE_ADDRESS__
constexpr int slower = 10;
#else
constexpr int slower = 1;
#endif

double ProcessorTime() { return double(std::clock()) / CLOCKS_PER_SEC; }

std::string Repeat(std::string_view text, int count, char between = ',') {
    std::string all;
    for (int i = 0; i < count; ++i) (all += text) += between;
    all.pop_back();
    return all;
}

// A picture of a few kilobytes that has 16 million pixels.
std::string LargePicture(int height = 4096) {
    Texture picture(4096, height, Color::White);
    for (int i = 0; i < 4096; ++i) picture.SetPixel(i, i, Color::Red);
    return ToBase64(picture.ToPng());
}

TEST(SavedFiles, PicturesOfStrangersTakeNoSecondsToRead) {
    TestWorld world;
    EXPECT_TRUE(StoredPicture(LargePicture()).texture) << "players have such pictures";
    EXPECT_FALSE(StoredPicture(LargePicture(4200)).texture);
}

// Well-formed files that ask for more than a player could have made. One that opens must not move what stands there
// already.
TEST(SavedFiles, ThatAskForTooMuchOpenOrAreRefusedWithAWord) {
    AbstractSavedObject thing;
    thing.rotation = Quaternion::Identity;
    thing.scale = Vector3::One;
    thing.position = {0, 1, 12};
    const auto made = [&](GameObjectType type, auto change) {
        AbstractSavedObject record = thing;
        record.gameObjectType = type;
        change(record);
        return PlainJson::Write(record);
    };
    using enum GameObjectType;
    const std::string map = R"({"mapName":"Flatgrass","savedObjects":[)";
    const std::string picture = LargePicture(),
                      painted = R"({"mapName":"Flatgrass","DrawingsSavedData":{"DrawingsData":[)";
    const auto inOneSpot = [&](GameObjectType type, int count) {
        return map + Repeat(made(type, [](AbstractSavedObject&) {}), count) + "]}";
    };
    AbstractSavedObject bed = thing;
    bed.gameObjectType = Bed;
    SaveData tied;
    tied.mapName = "Flatgrass";
    tied.savedObjects = {thing, thing};
    tied.savedObjects[0].gameObjectType = WhiteCar;
    tied.savedObjects[0].position = {-12, 0, 12};
    tied.savedObjects[1].gameObjectType = Fridge;
    tied.savedObjects[1].position = {-7, 0, 12};
    tied.savedRopes.assign(3000, {{{-12, 0.6f, 12}, {-7, 0.9f, 12}}});
    const struct {
        const char* name;
        std::string text;
        bool opens;
    } cases[] = {
        {"a million empty things", map + Repeat("{}", 1000000) + "]}", false},
        {"five million lists", map + Repeat("[]", 5000000) + "]}", false},
        {"a car with too much on it", map + R"({"abstractNestedObjects":[)" + Repeat("{}", 20000) + "]}]}", false},
        {"a car with two thousand things in one spot",
         map + made(PlatformCar, [&](AbstractSavedObject& car) { car.abstractNestedObjects.resize(2000, bed); }) + "]}",
         true},
        {"large pictures",
         map +
             Repeat(made(CompositeVorlim,
                         [&](AbstractSavedObject& monster) {
                             monster.savedCharacter.modType = CompositeVorlim;
                             monster.savedCharacter.imageData = picture;
                         }),
                    80) +
             "]}",
         true},
        {"rockets",
         map +
             made(PlatformCar,
                  [](AbstractSavedObject& car) {
                      car.rocketsPositions.resize(1500, {{"PlatformCar(Clone)", {0, 1, 0}}, {}, 100, 1, 5});
                  }) +
             "]}",
         true},
        {"thousands of ropes between a car and a fridge", PlainJson::Write(tied), true},
        {"more rockets", map + R"({"rocketsPositions":[)" + Repeat("{}", 5000) + "]}]}", false},
        {"rockets on the map's car",
         R"({"mapName":"Flatgrass","MovedCars":[{"Rockets":[)" + Repeat("{}", 5000) + "]}]}", false},
        {"a car with frozen people on it",
         map +
             made(PlatformCar,
                  [&](AbstractSavedObject& car) {
                      car.abstractNestedObjects.resize(60, thing);
                      for (AbstractSavedObject& man : car.abstractNestedObjects) {
                          man.gameObjectType = CameraMan;
                          man.freezed = true;
                      }
                  }) +
             "]}",
         true},
        {"a giant's hips",
         map +
             made(CameraMan,
                  [](AbstractSavedObject& man) {
                      for (const char* bone : {"Hips", "Spine", "Head"}) man.Bones.push_back({bone, Vector3::One * 10});
                  }) +
             "]}",
         true},
        {"a giant", map + made(CameraMan, [](AbstractSavedObject& man) { man.scale = Vector3::One * 100; }) + "]}",
         true},
        {"many tornados", inOneSpot(Tornado, 1600), false},
        {"many titans", inOneSpot(TitanSpeakerMan, 1999), false},
        {"two hundred cars", inOneSpot(WhiteCar, 200), true},
        {"a million short strokes", painted + Repeat(R"({"Points":[{}]})", 1000000) + "]}}", false},
        {"many strokes of one point",
         painted + Repeat(R"({"Points":[{"x":1,"z":9}],"ViewDirection":{"y":-1}})", 200000) + "]}}", false},
        {"a town full of paint",
         painted + Repeat(R"({"Points":[{"x":1,"z":9}],"ViewDirection":{"y":-1}})", 10000) + "]}}", true},
        {"a name without end", R"({"mapName":"Flatgrass","presetName":")" + std::string(3000000, 'm') + "\"}", false},
        {"what hangs beyond the stars",
         map +
             made(Fridge,
                  [](AbstractSavedObject& fridge) {
                      fridge.ballonsPositions = {{"Fridge(Clone)", {3e38f, 0, 0}}};
                      fridge.rocketsPositions = {{{"Fridge(Clone)", {}}, {0, 3e38f, 0}, 3e38f, 0, 3e38f}};
                  }) +
             "]}",
         true},
    };
    for (const auto& [name, text, opens] : cases) {
        SCOPED_TRACE(name);
        double start = 0;
        int memory = 0;
        const auto begin = [&] { memory = MostMemory(true), start = ProcessorTime(); };
        const auto end = [&] {
            EXPECT_LT(ProcessorTime() - start, 10 * slower);
            EXPECT_LT(MostMemory() - memory, 1000 * slower);
        };
        {
            TestWorld world;
            const Files::Path maps = SaveManager::GetPathByType(ServerSaveTypes::MapSave);
            const Files::Path compositions = SaveManager::GetPathByType(ServerSaveTypes::KelvarySave);
            ASSERT_TRUE(Files::Write(maps / "own.json", *Files::Read(Fixture("map.json"))));
            ASSERT_TRUE(Files::Write(compositions / "own.json", *Files::Read(Fixture("composition.json"))));
            ASSERT_TRUE(Files::Write(compositions / "lay there.json", text));
            ASSERT_TRUE(Files::Write(Files::Root() / "picked/friend.json", text));
            SavePresetsManager& screen = OpenScreen();
            world.RunRealSeconds(1);
            begin();
            EXPECT_EQ(screen.ImportFile(Files::Root() / "picked/friend.json"), opens);
            end();
            EXPECT_EQ(world.Logged(LogKind::Info, "told the player: friend.json holds more"), !opens);
            EXPECT_EQ(Files::Exists(maps / "friend.json"), opens);
            EXPECT_EQ(Files::Exists(Files::Root() / "picked/friend.json"), !opens) << "it is still his";
            const auto isOwn = [](const Ref<SavePreset>& each) { return each->fileName == "own.json"; };
            EXPECT_EQ(std::ranges::count_if(screen.presets, isOwn), 1);
            EXPECT_EQ(std::ranges::count_if(screen.kelvaryPresets, isOwn), 1);
            EXPECT_EQ(screen.presets.size(), opens ? 2u : 1u);
        }
        if (opens) {
            BuilderScene scene;
            SetUpCollisionLayers();
            const Ref<InteractableGravyObject> own(scene.Put(Fridge, {3, 0, 9}));
            const Vector3 place = own->transform.Position();
            GameObjectManager::Instance()->allLoaded = true;
            begin();
            Spawner& spawner = *FindComponent<Spawner>(true);
            SaveManager::Instance()->spawner = spawner;
            spawner.StartRoutine(spawner.SpawnObjects(*SaveReader::Read(text, nullptr)));
            EXPECT_TRUE(scene.RunUntil([] { return !SaveManager::Instance()->spawner; }, 20));
            scene.RunSeconds(1);
            end();
            EXPECT_LT(Vector3::Distance(own->transform.Position(), place), 3);
        }
    }
}

// Everything that the player has built opens again, however much it is: the limits are only for files from others.
TEST(SavedFiles, WhatThePlayerHasBuiltOpensAgain) {
    constexpr size_t figures = 2500;
    BuilderScene scene;
    GameObjectManager::Instance()->allLoaded = true;
    SaveData town;
    AbstractSavedObject figure;
    figure.rotation = Quaternion::Identity;
    figure.scale = Vector3::One;
    figure.gameObjectType = GameObjectType::AngryMunci;
    for (size_t i = 0; i < figures; ++i) {
        figure.position = {float(i % 50) * 1.5f - 37, 0, float(i / 50) * 1.5f + 5};
        town.savedObjects.push_back(figure);
    }
    const auto storeAndRead = [&](const char* name) {
        town.mapName = "Flatgrass";
        const Files::Path file = SaveManager::GetPathByType(ServerSaveTypes::MapSave) / name;
        auto& preset = GameObject::Create("Preset").AddComponent<SavePreset>();
        EXPECT_TRUE(RecordFile::Save(file, town) && preset.LoadData(file)) << name;
        EXPECT_EQ(preset.loadedData.savedObjects.size(), figures) << name;
        return preset.loadedData;
    };
    Spawner& spawner = *FindComponent<Spawner>(true);
    SaveManager::Instance()->spawner = spawner;
    spawner.StartRoutine(spawner.SpawnObjects(storeAndRead("first.json")));
    ASSERT_TRUE(scene.RunUntil([] { return !SaveManager::Instance()->spawner; }, 60));
    town = SaveManager::Instance()->TakeRecord();
    storeAndRead("second.json");
}

// Changes a text the way disks, editors and people do.
std::string Mutate(std::string text, std::minstd_rand& random) {
    constexpr const char* pieces[] = {
        "-1",   "1e999", "99999999999999999999", "null", "true", "\"\"", "[]",  "{}",
        "1e30", "NaN",   "-2147483648",          "0",    ",",    "\"",   "0.5", "\\u0000"};
    for (int change = int(random() % 3); change >= 0; --change) {
        const size_t place = random() % text.size();
        switch (random() % 12) {
            case 0: text[place] = char(random()); break;
            case 1: text.erase(place, 1 + random() % 20); break;
            case 2: text.insert(place, text.substr(random() % text.size(), random() % 40)); break;
            default: {  // puts another value there
                const size_t from = text.find(':', place);
                const size_t to = from == text.npos ? from : text.find_first_of(",}]", from);
                if (to != text.npos) text.replace(from + 1, to - from - 1, pieces[random() % std::size(pieces)]);
            }
        }
        if (text.empty()) return "{}";
    }
    return text;
}

TEST(SavedFiles, ThatWereChangedByAnybodyDoNoHarm) {
    std::minstd_rand random(11);
    // Everything that a record can have, of a map with all kinds of things.
    std::vector<std::string> originals;
    for (const char* name : {"map.json", "composition.json"}) {
        const auto save = PlainJson::Read<SaveData>(*Files::Read(Fixture(name)));
        for (const auto* list : {&save->savedObjects, &save->kelvarySaver.objects})
            for (const AbstractSavedObject& object : *list) originals.push_back(PlainJson::Write(object));
    }
    int read = 0;
    for (int round = 0; round < 3; ++round) {
        SaveData hostile;
        for (int i = 0; i < 900; ++i) {
            auto record = PlainJson::Read<AbstractSavedObject>(Mutate(originals[random() % originals.size()], random));
            if (!record) continue;
            ++read;
            record->position += Vector3(float(i % 25 - 12), 0, float(i / 25 % 20 - 10)) * 12;
            hostile.savedObjects.push_back(*record);
        }
        BuilderScene scene;
        GameObjectManager::Instance()->allLoaded = true;
        Spawner& spawner = *FindComponent<Spawner>(true);
        SaveManager::Instance()->spawner = spawner;
        spawner.StartRoutine(spawner.SpawnObjects(hostile));
        EXPECT_TRUE(scene.RunUntil([] { return !SaveManager::Instance()->spawner; }, 20));
        scene.RunSeconds(0.5);
        SaveManager::Instance()->TakeRecord();
    }
    EXPECT_GT(read, 500);
    const std::string whole = *Files::Read(Fixture("map.json"));
    for (int i = 0; i < 1000; ++i) PlainJson::Read<SaveData>(Mutate(whole, random));
}

}  // namespace
}  // namespace game
