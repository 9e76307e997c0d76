/*
 * Checks that what a player owns or makes outlasts a full disk, a folder that can't be written,
 * failing reads and damaged files. FullDisk, ForeignFolder and ReadError cause the trouble for as
 * long as they exist; ReadError does so through the read() at the end. AllWays() lists ways of
 * storing, each with a game to play and a question for a later game, and one test takes them all
 * through the same troubles. Games that follow each other share a data folder and nothing else, so
 * what the later one knows comes from the files. The other tests look closer at single stores.
 */
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <csignal>
#include <thread>

#include "MenuWorld.h"
#include "actors/SkillEditor.h"
#include "boot/Timer.h"
#include "catalogue/GameObjectManager.h"
#include "content/CharacterEditor.h"
#include "content/ModEditor.h"
#include "content/SaveManager.h"
#include "core/JSONDataService.h"
#include "core/RecordFile.h"
#include "core/Saves.h"
#include "core/TellOfFiles.h"
#include "economy/CoinsManager.h"
#include "economy/daily/DailyRewardsManager.h"
#include "economy/shop/ShopHandler.h"
#include "economy/skins/PlayerSkinManager.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"
#include "engine/render/Texture.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Slider.h"
#include "game/online/OnlineWorld.h"
#include "game/player/PlayScreen.h"
#include "menu/SettingsColor.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingSaver.h"
#include "online/editor/ModEditorModules.h"
#include "player/AdjustableUi.h"
#include "player/RolesConfig.h"
#include "player/UiSettings.h"
#include "services/LocalNotifications.h"
#include "support/TestRoom.h"

namespace game {
namespace {

// Keeps all files from growing while it exists, as a full disk does.
class FullDisk {
public:
    // With a size limit of 0, a write fails at its first byte. It would also raise SIGXFSZ, which
    // ends the process by default, so the signal is ignored and the writer gets an error instead.
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &before);
        handler = std::signal(SIGXFSZ, SIG_IGN);
        // Lowers the soft limit alone. A lowered hard limit could not be raised again without
        // special rights.
        const rlimit full{0, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    // The limit goes first: with the old handler back while the limit is still 0, a write in
    // between could end the process.
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, handler);
    }

private:
    rlimit before{};
    void (*handler)(int);
};

// Keeps the game from writing into a folder while it exists.
class ForeignFolder {
public:
    explicit ForeignFolder(const Files::Path& folder) : folder(folder) {
        // Comes before the change of user, because another user could not change these rights.
        Allow(0555);
        // Root may write everywhere, so the process becomes another user meanwhile.
        if (me == 0) isOther = seteuid(65534) == 0;
    }
    // Becomes the old user again before it gives the rights back, for the same reason. seteuid()
    // leaves the saved user id alone, so the way back stays open.
    ~ForeignFolder() {
        if (isOther && seteuid(me) != 0) ADD_FAILURE() << "it is somebody else's for ever";
        Allow(0755);
    }

private:
    // Changes folders and not the files in them. Without the right to write into a folder, no file
    // there can be made, renamed or removed.
    void Allow(mode_t rights) const {
        chmod(folder.c_str(), rights);
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_directory()) chmod(entry.path().c_str(), rights);
    }

    Files::Path folder;
    // Set before the constructor's body runs, so it still holds the user from before the change.
    uid_t me = geteuid();
    bool isOther = false;
};

// Makes reading one file fail while it exists: `times` times in a row, after it was read `readBefore` times.
class ReadError {
public:
    // The state is static because read() gets a descriptor and knows no object, so two of these
    // must not exist at once. `left` is set last, since Strikes() looks at the name and the count
    // as soon as it is above 0.
    ReadError(std::string name, int readBefore, int times = 1) : times(times) {
        file = std::move(name);
        before = readBefore;
        left = times;
    }
    ~ReadError() { left = 0; }
    // `left` drops below `times` with the first failure, so this turns true before the last one
    // has happened.
    bool HasStruck() const { return left < times; }

    // Asked on each read(). A file counts when it is read from position 0, so the later parts of a
    // long file don't count again, and pipes, where lseek() fails, are let through. With
    // readBefore 1 and times 1, the first read passes (before goes from 1 to 0), the second fails
    // (left goes from 1 to 0), and the third stops at the check of left.
    static bool Strikes(int descriptor) {
        if (left <= 0 || lseek(descriptor, 0, SEEK_CUR) != 0) return false;
        char path[4096];
        const ssize_t length = readlink(("/proc/self/fd/" + std::to_string(descriptor)).c_str(), path, sizeof path);
        // The slash keeps a file whose name merely ends in the same letters from matching. Both
        // counts come after the name, so that reads of other files don't use them up.
        return length > 0 && std::string_view(path, size_t(length)).ends_with("/" + file) && before-- <= 0 &&
               left-- > 0;
    }

private:
    const int times;
    static inline std::string file;
    // Atomic, as read() can be called from other threads than the test's.
    static inline std::atomic<int> before = 0, left = 0;
};

TEST(StoredRecords, OutliveAFullDiskAndDamage) {
    TestWorld world;
    const Files::Path path = Files::Root() / "Rewards";
    SaveManager::AddRewardToJson("Piano");
    const std::string stored = *Files::Read(path);
    Preferences().SetInt("coins", 5);
    ASSERT_TRUE(Preferences().Save());
    {
        const FullDisk full;
        SaveManager::AddRewardToJson("Mine");
        Preferences().SetInt("coins", 7);
        EXPECT_FALSE(Preferences().Save());
    }
    // The failed attempt must not have shortened or emptied the file, so it is compared byte for
    // byte.
    EXPECT_EQ(Files::Read(path), stored);
    EXPECT_TRUE(world.Logged(LogKind::Error, "Rewards cannot be stored: "));
    EXPECT_TRUE(world.Logged(LogKind::Error, "The preferences could not be saved: "));
    // The 7 is still in memory, so saving again is enough.
    EXPECT_TRUE(Preferences().Save()) << "it is made up for";

    // Half of the text is no complete record any more.
    const std::string damaged = stored.substr(0, stored.size() / 2);
    Files::Write(path, damaged);
    SaveManager::AddRewardToJson("Mine");
    EXPECT_TRUE(world.Logged(LogKind::Error, "Rewards cannot be read: "));
    // The list starts afresh, without Piano.
    EXPECT_EQ(RecordFile::Load<SaveManager::UnlockedRewards>(path)->names, std::vector<std::string>{"Mine"});
    bool kept = false;
    // The name of the copy is not laid down here, so each file in the folder is compared. Rewards
    // itself has been written anew by now, so a match is a copy of the damaged text.
    for (const auto& file : std::filesystem::directory_iterator(Files::Root()))
        kept |= file.is_regular_file() && Files::Read(file.path()) == damaged;
    EXPECT_TRUE(kept);
}

// --- Each way of storing ---

using StoreThing = std::function<void(int)>;

// A way in which the game stores what a player has or makes.
struct WayOfStoring {
    const char* file;  // file that holds the first thing
    // Plays the game on this data folder. `play` gets a function that stores a thing, by its number from 0 to 2.
    std::function<void(const Files::Path& data, const std::function<void(const StoreThing&)>& play)> game;
    std::function<bool(int)> has;  // whether a later game has the thing
};

// Runs the world for the given time, then on until no work is open, for at most 5000 steps. The
// sleep gives other threads real time to finish. The current world has to be a TestWorld, as the
// cast doesn't check it.
void LetWork(double seconds = 0.1) {
    auto& world = static_cast<TestWorld&>(World::Current());
    world.RunRealSeconds(seconds);
    for (int i = 0; i < 5000 && world.HasOpenWork(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        world.Step(0.001);
    }
}

// For stores that need no screen. The world ends when the returned function does, so a later game
// on the same folder has to read everything from the files.
auto Anywhere(const StoreThing& store) {
    return [store](const Files::Path& data, const auto& play) {
        TestWorld world(data);
        play(store);
    };
}

// `open` runs once per game, when the menu has had half a second, and returns the function that
// stores. What it prepares is thus shared by all things stored in that game.
auto InTheMenu(const std::function<StoreThing(MenuWorld&)>& open) {
    return [open](const Files::Path& data, const auto& play) {
        MenuWorld world(data);
        Preferences().SetInt("AgePopup_AgeSaved", 1);
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        GetScenes().LoadNow("MainMenu");
        world.RunRealSeconds(0.5);
        play(open(world));
    };
}

auto OnAMap(const std::function<StoreThing(PlayScreen&)>& open) {
    return [open](const Files::Path& data, const auto& play) {
        PlayScreen screen;
        // PlayScreen is given no folder, so the root is moved as soon as the screen exists, and
        // before `open` can read or write there.
        Files::SetRoot(data);
        play(open(screen));
    };
}

std::string Numbered(const char* name, int number) { return name + std::to_string(number); }
// With "Saves/My", ".json" and 0 this looks for Saves/My0.json. The root is asked for at each
// call, so it is that of the game running then.
auto HasFile(const char* start, const char* ending) {
    return [=](int number) { return Files::Exists(Files::Root() / (Numbered(start, number) + ending)); };
}

// The returned function refers to the editor in the current scene, so it must not be used after
// that game has ended.
StoreThing OpenEditorOfParts(const char* kind) {
    auto& editor = *FindComponent<ModEditor>(true);
    editor.Activate(true, false);
    LetWork();
    editor.SwitchCharacterType(kind);
    return [&](int number) {
        editor.SaveCharacter();
        editor.inputNameTxt->SetText(Numbered("My", number));
        if (!Files::Exists(Files::Root() / "Characters" / (Numbered("My", number) + ".json"))) editor.SaveName();
    };
}

// The way to save is a template parameter, so that the table can pass lambdas with `auto&`
// parameters. It gets the names My0, My1 and My2.
template <class Save> auto InTheEditorOfRooms(TarnwickOnline::ModEditor::TabType tab, Save save) {
    return [=](const Files::Path& data, const auto& play) {
        TestWorld world(data);
        auto& editor = TarnwickOnline::ModEditor::Make();
        world.RunFrames(1);
        editor.Show(tab);
        world.RunFrames(2);
        play([&](int number) { save(editor, Numbered("My", number)); });
    };
}

// For stores that keep one record per kind instead of one per name: the number of a thing is its
// place in this list.
const GameObjectType changedKinds[] = {GameObjectType::CameraMan, GameObjectType::SpeakerMan, GameObjectType::SuperMan};

// Has the form of WayOfStoring::game, but plays in an online room. Each thing is a floor at its
// own place, such as (16, 0, 5) for number 2. After `play` the room runs on and then quits, so a
// save that failed gets another chance before the file is looked at.
void BuildInARoom(const Files::Path& data, const std::function<void(const StoreThing&)>& play) {
    TestRoom room(1);
    auto as = room.As(0);
    Files::SetRoot(data);
    PlayOnline(100);
    room.Join();
    GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
    room.RunSeconds(0.5);
    play([&](int number) {
        const auto kit = BrevaltCOnline::BuildingManager::Instance();
        const Vector3 place(float(number) * 8, 0, 5);
        // A thing may be stored again after a trouble, so a floor that stands there already is not
        // built twice. The save is forced either way.
        if (std::ranges::none_of(kit->RegisteredBuildingParts(),
                                 [&](const auto& part) { return part->transform.Position() == place; }))
            kit->PlaceBuildingPart(kit->GetBuildingPartByName("Floor"), place, {}, Vector3::One);
        room.RunSeconds(0.5);
        BrevaltCOnline::BuildingSaver::Instance()->ForceSave();
    });
    room.RunSeconds(6);  // time to read again what couldn't be read before
    World::Current().Quit();
    room.RunSeconds(0.1);
}

TEST(StoredRecords, OfAHouseForgetWhatWasTakenAwayWhileTheDiskWasFull) {
    TemporaryFolder folder;
    BuildInARoom(folder.path, [](const StoreThing& build) {
        build(0);
        const auto kit = BrevaltCOnline::BuildingManager::Instance();
        kit->DestroyBuildingPart(kit->RegisteredBuildingParts().front().Get());
        // Lasts until this lambda ends, so the time that BuildInARoom still runs has a working
        // disk again.
        const FullDisk full;
        build(1);
    });
    const auto kept = RecordFile::Load<BrevaltCOnline::BuildingSaver::SaveData>(folder.path / "data__save.txt");
    ASSERT_TRUE(kept);
    // The second floor alone. Two would mean that the floor taken away had come back from the
    // older file.
    EXPECT_EQ(kept->Data.size(), 1u);
}

// Asks for exactly one floor, so one that was doubled by repeated storing fails as well. The
// coordinates are small whole numbers, which floats hold exactly, so they can be compared
// directly.
bool StandsInTheRoom(int number) {
    const auto kept = RecordFile::Load<BrevaltCOnline::BuildingSaver::SaveData>(Files::Root() / "data__save.txt");
    return kept && std::ranges::count(kept->Data, Vector3(float(number) * 8, 0, 5),
                                      &BrevaltCOnline::BuildingPart::SaveSettings::m_Position) == 1;
}

// The test stores a thing again after a failure, so each entry has to bear repetition, and its
// three things must be distinguishable from each other.
std::vector<WayOfStoring> AllWays() {
    using Skin = SkinsSelectionConfig::SkinCategoryTypes;
    using Tab = TarnwickOnline::ModEditor::TabType;
    // Coins have no names, so each thing is a decimal digit of the sum. With 131 coins, 131 / 10 %
    // 10 is 3, so thing 1 is there. Repeating a thing raises its digit; ten times would carry over
    // and make it look missing.
    constexpr int parts[] = {1, 10, 100};
    constexpr RolesConfig::RoleType roles[] = {RolesConfig::Medic, RolesConfig::Courier, RolesConfig::Builder};
    return {
        {"ConsumablesPersistentData.json", Anywhere([=](int number) { CoinsManager::ChangeCoins(parts[number]); }),
         [=](int number) {
             GameObject::Create("Coins").AddComponent<CoinsManager>();
             return *CoinsManager::coins / parts[number] % 10 > 0;
         }},
        {"ShopPersistentData.json", Anywhere([](int number) { ShopHandler::SavePurchased(Numbered("My", number)); }),
         [](int number) { return ShopHandler::IsPurchased(Numbered("My", number)); }},
        {"Preferences.json", Anywhere([](int number) {
             Preferences().SetInt(Numbered("My", number), 1);
             Preferences().Save();
         }),
         [](int number) { return Preferences().GetInt(Numbered("My", number)) == 1; }},
        {"Rewards", Anywhere([](int number) { SaveManager::AddRewardToJson(Numbered("My", number)); }),
         [](int number) {
             const auto stored = RecordFile::Load<SaveManager::UnlockedRewards>(Files::Root() / "Rewards");
             // Exactly one, so that repeated storing must not list the reward twice.
             return stored && std::ranges::count(stored->names, Numbered("My", number)) == 1;
         }},
        {"DailyRewards", Anywhere([](int number) {
             if (!Timer::Instance()) GameObject::Create("Timer").AddComponent<Timer>();
             LetWork(1);
             Preferences().SetInt("LastDailyRewardsTime", 0);  // as if a day had passed
             DailyRewardsManager::Claim(Numbered("My", number), false);
         }),
         [](int number) { return DailyRewardsManager::IsClaimed(Numbered("My", number)); }},
        {"RolePlayerData", Anywhere([=](int number) { RolesConfig::UnlockRole(roles[number]); }),
         [=](int number) { return RolesConfig::IsUnlocked(roles[number]); }},
        {"SkinsSettings", Anywhere([](int number) { PlayerSkinManager::ChangeSkin(Skin(number), number + 1); }),
         [](int number) {
             const auto saved = SavedSkinsPreset::LoadAll();
             // The saved skin is one above the number, so thing 0 can't be confused with a plain
             // zero.
             return saved && SavedSkinsPreset::Find(*saved, Skin(number)) == number + 1;
         }},
        {"Saves/My0.json", OnAMap([](PlayScreen&) {
             return [](int number) {
                 auto& saves = *SaveManager::Instance();
                 saves.nameInputField->SetText(Numbered("My", number));
                 saves.SaveData(true);
                 LetWork();
             };
         }),
         HasFile("Saves/My", ".json")},
        {"UiSettings", OnAMap([](PlayScreen& screen) {
             auto& editor = *FindComponent<AdjustableUi>(true);
             editor.SwitchActive(true);
             screen.RunRealSeconds(1);
             return [&](int number) {
                 const auto& control = *editor.controls[size_t(number)];
                 editor.elements->GetTransform().FindChildByName(control.Name())->SetPosition({400, 300, 0});
                 editor.SaveElements(false);
             };
         }),
         [](int number) {
             const auto saved = UiSettings::Load();
             if (!saved || saved->adjustableUIElementSets.empty()) return false;
             // The same number picked the control in the editor, so this relies on the sets being
             // saved in the order of editor.controls.
             const auto& set = saved->adjustableUIElementSets[size_t(number)];
             return saved->IsMoved(set) && Vector3::Distance(set.position, {400, 300, 0}) < 1;
         }},
        {"Characters/My0.json", InTheMenu([](auto&) { return OpenEditorOfParts("toilets"); }),
         HasFile("Characters/My", ".json")},
        {"Weapons/My0.json", InTheMenu([](auto&) { return OpenEditorOfParts("weapon"); }),
         HasFile("Weapons/My", ".json")},
        {"CharactersBoneAdjustment/CameraMan", InTheMenu([](MenuWorld& world) {
             world.Tap("ProportionsButton");
             world.RunUntil(
                 [] { return CharacterEditor::Instance() && CharacterEditor::Instance()->currentCharacter; });
             world.RunRealSeconds(5);  // waits until all buttons are there
             return [&](int number) {
                 world.Tap(std::string(NameOf(changedKinds[number])) + "Button");
                 CharacterEditor::Instance()->sliders.front()->slider->SetValue(0.9f);
                 world.RunRealSeconds(2.1);
                 CharacterEditor::Instance()->SaveButtonClick();
             };
         }),
         [](int number) { return Files::Exists(CharacterEditor::SavePath() / NameOf(changedKinds[number])); }},
        {"Toilets/My0.json",
         InTheEditorOfRooms(
             Tab::Enemies,
             [](auto& editor, const std::string& name) { editor.Modules.EnemiesAllies->SaveToilet(name); }),
         HasFile("Toilets/My", ".json")},
        {"Vorlims/My0.svorlim",
         InTheEditorOfRooms(Tab::Vorlims,
                            [](auto& editor, const std::string& name) {
                                auto& pictures = *editor.Modules.Vorlims;
                                const auto photo = std::make_shared<Texture>(30, 20, Color::Red);
                                pictures.SetPreview(TarnwickOnline::ModEditorModule_Vorlims::ConvertToSprite(photo));
                                pictures.OpenSavePopup();
                                editor.Popups.Save->_saveNameField->SetText(name);
                                editor.Popups.Save->Save();
                            }),
         HasFile("Vorlims/My", ".svorlim")},
        {"SkillsSettings", Anywhere([](int number) {
             // The rows are added while the screen is inactive and in the order of changedKinds,
             // so a number finds its row. There is no call to save: moving the slider and closing
             // the screen has to be enough.
             static const Static<Ref<GameObject>> screen;
             if (!*screen) {
                 *screen = GameObject::Create("Screen");
                 (*screen)->SetActive(false);
                 (*screen)->AddComponent<SkillEditor>();
                 for (const GameObjectType type : changedKinds)
                     Instantiate(*Resources().Load<GameObject>("Menu/SkillRow"), &(*screen)->GetTransform())
                         .GetComponent<SkillPanel>()
                         ->SetParams(type, ChapterType::Allies);
             }
             (*screen)->SetActive(true);
             (*screen)->GetComponentsInChildren<SkillPanel>()[size_t(number)]->sliderHp->SetValue(77);
             (*screen)->SetActive(false);
         }),
         [](int number) { return SkillEditor::GetSkillsByType(changedKinds[number]).hp == 77; }},
        {"data__save.txt", BuildInARoom, StandsInTheRoom},
    };
}

// Errors of the disk are shown to the player once, and nothing that was stored before is lost.
TEST(StoredRecords, OutliveEachTroubleOfTheDisk) {
    for (const WayOfStoring& way : AllWays()) {
        SCOPED_TRACE(way.file);
        const TemporaryFolder folder;
        // Asks in a new world on the same folder, so nothing left in memory can answer.
        const auto has = [&](const std::vector<int>& things) {
            TestWorld later(folder.path);
            for (const int thing : things) EXPECT_TRUE(way.has(thing)) << thing;
        };
        // Runs a frame and calls TellOfFiles() so that waiting messages reach the log, then counts
        // them over the whole log of this world. That way a message told twice is noticed too.
        const auto told = [](std::string_view text) {
            static_cast<TestWorld&>(World::Current()).RunFrames(1);
            TellOfFiles();
            return std::ranges::count_if(World::Current().LogEntries(), [&](const auto& entry) {
                return entry.text.starts_with("told the player: " + std::string(text));
            });
        };
        way.game(folder.path, [&](const StoreThing& store) { store(0); });
        has({0});
        // If the file had another name, the troubles below would miss it and prove nothing.
        ASSERT_TRUE(Files::Exists(folder.path / way.file));

        way.game(folder.path, [&](const StoreThing& store) {
            // Read inside the running game, because its start may already have written to the
            // file.
            const std::string before = Files::Read(folder.path / way.file).value_or("");
            {
                const FullDisk full;
                store(1);
            }
            {
                const ForeignFolder foreign(folder.path);
                store(1);
            }
            // Two attempts failed, for two different reasons, but the player is told once.
            EXPECT_EQ(told("It could not be saved."), 1);
            EXPECT_EQ(Files::Read(folder.path / way.file), before);
            store(1);  // the disk works again
        });
        has({0, 1});

        bool struck = true;
        // Fails the first read of the file, then in a new game the second, and so on. A round in
        // which no read was left to fail ends the loop and must show no message. The bound of 20
        // keeps it from running on.
        for (int readBefore = 0; struck && readBefore < 20; ++readBefore) {
            SCOPED_TRACE("after " + std::to_string(readBefore) + " reads");
            {
                // Exists before the game starts, so that reads during the start can fail too.
                const ReadError error(Files::Path(way.file).filename(), readBefore);
                way.game(folder.path, [&](const StoreThing& store) {
                    store(2);
                    struck = error.HasStruck();
                    EXPECT_EQ(told(Files::Path(way.file).filename().string() + " can't be read now"), int(struck));
                    // The failure happens once, so this second attempt can read the file.
                    if (struck) store(2);
                });
            }
            has({0, 1, 2});
        }
        // A failed read says nothing about the content, so it must not get a file set aside as
        // damaged.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path))
            EXPECT_NE(entry.path().extension(), ".damaged") << entry.path();
    }
}

// Reads through a new service of its own, so it shows what the file holds and not what
// CoinsManager has in memory.
int StoredCoins() {
    using namespace Logic::Money;
    return CurrencyDataService(std::make_unique<JSONDataService>()).GetCurrency(CurrencyType::Coins);
}

TEST(StoredRecords, KeepCoinsThatWereEarnedWhileNothingCouldBeStored) {
    const TemporaryFolder folder;
    {
        TestWorld world(folder.path);
        CoinsManager::ChangeCoins(100);
        {
            const FullDisk full;
            CoinsManager::ChangeCoins(20);
            CoinsManager::ChangeCoins(-5);
        }
        // The 20 earned and the 5 spent are not in the file yet; once stored, they make 100 + 20 -
        // 5 = 115.
        EXPECT_EQ(StoredCoins(), 100);
        world.RunRealSeconds(5.5);
        EXPECT_EQ(StoredCoins(), 115) << "as soon as there is room";

        const ReadError error("ConsumablesPersistentData.json", 0);
        // The world ends right after this, without time for another attempt, so the 3 coins have
        // to be stored as the game closes.
        CoinsManager::ChangeCoins(3);
        EXPECT_TRUE(error.HasStruck());
    }
    {
        TestWorld later(folder.path);
        EXPECT_EQ(StoredCoins(), 118) << "at the latest at the end";
    }
    TestWorld world(folder.path);
    const ReadError error("ConsumablesPersistentData.json", 0);
    GameObject::Create("Coins").AddComponent<CoinsManager>();
    // The first read failed, so there is nothing to show yet. The sum must appear later without
    // any change of the coins.
    EXPECT_EQ(*CoinsManager::coins, 0);
    world.RunRealSeconds(5.5);
    EXPECT_EQ(*CoinsManager::coins, 118) << "he sees them without earning any";
}

// Plays the game from its start to its end, with some time in the menu.
void PlayInTheMenu(const Files::Path& data, int day, const std::function<void(TestWorld&)>& play = {}) {
    MenuWorld world(data);
    Time().SetDate(DateTime::FromParts(2026, 6, day, 12));
    LocalNotifications::Initialize();
    GetScenes().LoadNow("Loading");
    EXPECT_TRUE(world.RunUntil([] { return GetScenes().Active().Name() == "MainMenu"; }));
    world.RunRealSeconds(6);
    if (play) play(world);
}

TEST(StoredRecords, KnowThePlayerWhateverTheDiskDoesAtTheStart) {
    const auto inFile = [](const Files::Path& data) { return Files::Read(data / "Preferences.json").value_or(""); };
    // One folder without trouble as the yardstick, one where the first read fails, and one where
    // reads fail until the test ends it.
    const TemporaryFolder usual, waking, asleep;
    const auto begin = [](const Files::Path& data) {
        PlayInTheMenu(data, 1, [](auto&) {
            PellionCOnline::Saves::Saves::Current().Nickname = "Bob";
            Preferences().SetInt("AgePopup_AgeSaved", 1);
        });
    };
    for (const TemporaryFolder* folder : {&usual, &waking, &asleep}) begin(folder->path);
    const std::string first = inFile(asleep.path);
    EXPECT_NE(first.find("Bob"), std::string::npos);

    PlayInTheMenu(usual.path, 2);
    // The second day must change the file, or the comparison with the next folder would prove
    // little.
    EXPECT_NE(inFile(usual.path), first);
    {
        const ReadError once("Preferences.json", 0);
        PlayInTheMenu(waking.path, 2);
        EXPECT_TRUE(once.HasStruck());
    }
    EXPECT_EQ(inFile(waking.path), inFile(usual.path));

    // So many failures that they last until reset(). The optional makes it possible to end them in
    // the middle of a game.
    std::optional<ReadError> lasting(std::in_place, "Preferences.json", 0, 1 << 30);
    PlayInTheMenu(asleep.path, 2, [&](TestWorld& world) {
        // Added while the stored preferences can't be read, so it has to wait and reach the file
        // later.
        Preferences().Add("Days", 1);
        const auto buy = [] {
            Preferences().SetInt("Bought", Preferences().GetInt("Bought") + 1);
            return true;
        };
        // A change that builds on a stored value can't be made without reading it, so it must
        // report failure instead of counting from nothing.
        EXPECT_EQ(Preferences().Change(buy), Storing::Failed);
        lasting.reset();
        EXPECT_EQ(Preferences().Change(buy), Storing::Done);
        Preferences().SetInt("Bought", 5);  // the preferences have been read by now, so this replaces the stored value
        world.RunRealSeconds(6);
        EXPECT_EQ(Preferences().GetInt("AgePopup_AgeSaved"), 1);
    });
    {
        TestWorld later(asleep.path);
        EXPECT_EQ(Preferences().GetInt("Days"), 1);
        EXPECT_EQ(Preferences().GetInt("Bought"), 5);
        // Takes out what this game added, so that the rest must equal the file of the first day.
        for (const char* key : {"Days", "Bought"}) Preferences().Delete(key);
        Preferences().Add("Consumable_PvpArenaMoney", -10000.0f);  // takes away what each start of the game gives
    }
    EXPECT_EQ(inFile(asleep.path), first);
}

// The player's plots and houses belong to the device's id, so it must not change.
TEST(StoredRecords, OfTheDeviceOutliveEachTroubleOfTheDisk) {
    const TemporaryFolder folder;
    // Starts the game on the folder and returns the id it uses after the given time; with 0
    // seconds, that is the one from the start.
    const auto identity = [&](double seconds = 0) {
        TestWorld world(folder.path);
        Platform().LoadSettings(folder.path);
        world.RunRealSeconds(seconds);
        return Platform().device.id;
    };
    {
        const FullDisk full;
        identity();
        EXPECT_FALSE(Files::Exists(folder.path / "device-id"));
    }
    const std::string id = identity();
    {
        const ReadError error("device-id", 0);
        // While the stored id can't be read, the game goes by another one. That one must not
        // replace the stored id, or the last check would fail.
        EXPECT_NE(identity(), id);
    }
    const ReadError error("device-id", 0);
    EXPECT_EQ(identity(6), id) << "it is tried again";
}

}  // namespace
}  // namespace game

// Replaces the system's function, so that ReadError can make it fail.
extern "C" ssize_t read(int file, void* bytes, size_t count) {
    if (game::ReadError::Strikes(file)) {
        // read() reports an error by returning -1 and setting errno; EIO is the code for a failed
        // input or output.
        errno = EIO;
        return -1;
    }
    // Goes straight to the kernel, since calling read() here would end up in this function again.
    return syscall(SYS_read, file, bytes, count);
}
