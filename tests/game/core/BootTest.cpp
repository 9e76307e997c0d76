#include <fstream>

#include "MenuWorld.h"
#include "boot/SceneBundleConfig.h"
#include "boot/ScenesBundlesLoader.h"
#include "boot/ScenesBundlesLoadingScreen.h"
#include "economy/CoinsManager.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Text.h"
#include "menu/MainMenu.h"
#include "online/session/NetCore.h"
#include "services/AppTelemetryActivator.h"

namespace game {
namespace {

// Two maps that come in packs. Only worlds that set `hasPacks` have them.
const Static<bool> hasPacks{false};
const ResourceMaker<SceneBundleConfig> config("Configs/SceneBundleConfig", [] {
    if (!*hasPacks) return std::shared_ptr<SceneBundleConfig>();
    SceneBundleConfig maps{{{"Meadow", "Flatgrass", "grass"}, {"Town", "BigCity", "city"}}};
    return std::make_shared<SceneBundleConfig>(maps);
});

class BootWorld : public MenuWorld {
public:
    explicit BootWorld(const std::filesystem::path& stored = {}) : MenuWorld(stored) {
        Preferences().SetInt("AgePopup_AgeSaved", 1);
    }
    void Boot() { GetScenes().LoadNow("Loading"); }
    void BootWithPacks() {
        hasPacks = true;
        PackDelivery& packs = Platform().packs;
        packs.folder = folder.path;
        for (const char* scene : {"grass/Scenes/Flatgrass.scene", "city/Scenes/BigCity.scene"})
            Files::Write(folder.path / scene, "");
        packs.usual.seconds = 4;
        packs.usual.bytes = 30 << 20;
        Web().SetReachable(true);
        Boot();
    }
    bool InMenu() const { return GetScenes().Active().Name() == "MainMenu"; }
    bool IsReady(double seconds) {
        return RunUntil([&] { return InMenu() && !Screen().Shown; }, seconds);
    }
    static ScenesBundlesLoader& Loader() { return *ScenesBundlesLoader::Instance(); }
    static ScenesBundlesLoadingScreen& Screen() { return *Loader().LoadingScreen(); }
    static bool Has(const char* pack) { return Loader().IsBundleDownloaded(pack); }

private:
    ::TemporaryFolder folder;
};

TEST(Boot, GoesStraightToTheMenuWithoutPacks) {
    const TemporaryFolder player;
    for (int run = 0; run < 2; ++run) {
        BootWorld world(player.path);
        // Items that were unlocked by watching ads are locked again, and a damaged file of a character stops nothing.
        Files::Write(player.path / "Rewards", R"({"names":["Piano","Mine"]})");
        Files::Write(player.path / "Characters/1", R"({"characterName":"Bob"})");
        Files::Write(player.path / "Characters/0", "{");
        for (const char* name : {"PianoUnlocked", "MineUnlocked", "BobUnlocked"}) Preferences().SetInt(name, 1);
        world.Boot();
        EXPECT_TRUE(world.IsReady(1));
        for (const char* name : {"PianoUnlocked", "MineUnlocked", "BobUnlocked"})
            EXPECT_EQ(Preferences().GetInt(name), 0);
        EXPECT_TRUE(TarnwickOnline::NetCore::Instance() && CoinsManager::Instance());
        world.RunRealSeconds(0.5);
        EXPECT_FALSE(GameObject::Find("Loading")) << "it removes itself";
    }
}

TEST(Boot, WaitsForThePacksOnceAndRestoresThemLater) {
    const TemporaryFolder player;
    {
        BootWorld world(player.path);
        world.BootWithPacks();
        world.RunRealSeconds(6);
        EXPECT_FALSE(world.InMenu());
        EXPECT_EQ(world.Screen()._downloadingText->GetText(), "Loading map Town");
        EXPECT_NEAR(world.Screen()._progressSlider->Value(), 0.5f, 0.1f);
        EXPECT_TRUE(world.Screen()._progressMbText->GetText().ends_with("/60.0M)"));
        EXPECT_TRUE(world.IsReady(4));
        EXPECT_TRUE(world.Has("grass") && world.Has("city"));
    }
    BootWorld world(player.path);
    world.BootWithPacks();
    world.RunRealSeconds(6);
    EXPECT_FALSE(world.Screen().Shown);
    EXPECT_TRUE(world.IsReady(4));
    std::string pack;
    EXPECT_TRUE(world.Loader().IsSceneIsBundle("BigCity", pack));
    EXPECT_EQ(world.Loader().GetScenePath(pack), "Scenes/BigCity");
}

// After any failure the player can try again or play without the pack.
TEST(Boot, OffersAnotherTryWhenAPackDoesNotCome) {
    PackDelivery::Behaviour fails, stalls;
    fails.error = "NetworkError";
    stalls.stopsAt = 0.5f;
    for (const auto& behaviour : {fails, stalls}) {
        BootWorld world;
        Platform().packs.special["city"] = behaviour;
        Platform().packs.special["city"].seconds = 2;
        world.BootWithPacks();
        EXPECT_TRUE(world.RunUntil([] { return FindTapPoint("RetryButton").has_value(); }, 17));
        EXPECT_FALSE(world.InMenu());
        EXPECT_FALSE(world.Has("city"));
        Platform().packs.special.clear();
        world.Tap("RetryButton");
        EXPECT_TRUE(world.IsReady(10));
        EXPECT_TRUE(world.Has("grass") && world.Has("city"));
    }

    BootWorld world;
    world.BootWithPacks();
    Web().SetReachable(false);
    world.RunRealSeconds(6);
    world.Tap("CloseButton");
    EXPECT_TRUE(world.IsReady(2));
    EXPECT_FALSE(world.Has("grass"));
}

TEST(Boot, GoesOnWhileThePacksCome) {
    BootWorld world;
    world.BootWithPacks();
    world.RunRealSeconds(1);
    world.Tap("ContinueButton");
    EXPECT_TRUE(world.IsReady(2));
    EXPECT_FALSE(world.Has("grass"));
    // The tile of a map that is being downloaded shows the progress, and doesn't open the map yet.
    world.Tap("PlayButton");
    world.RunRealSeconds(0.5);
    const Text* percent = GameObject::Find("FlatgrassMapButton/Download/Loading/Percent")->GetComponent<Text>();
    EXPECT_NE(percent->GetText(), "0%");
    MainMenu::Instance()->LoadMap("BigCity");
    world.RunRealSeconds(1);
    EXPECT_TRUE(world.InMenu());
    EXPECT_TRUE(FindTapPoint("BackButton")) << "it is not covered while there is nothing to open";
    EXPECT_TRUE(world.RunUntil([&] { return world.Has("grass") && world.Has("city"); }, 8));
    world.RunFrames(2);
    EXPECT_FALSE(world.IsShown("FlatgrassMapButton/Download"));
    EXPECT_FALSE(world.Screen().Shown);
    for (const AnalyticsReport& report : AppTelemetryActivator::Service().Reports())
        if (report.event.starts_with("loading_files_")) {
            EXPECT_TRUE(report.json.ends_with(R"(":"None"})")) << report.json;
        }
}

}  // namespace
}  // namespace game
