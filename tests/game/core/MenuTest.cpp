#include <filesystem>

#include "MenuWorld.h"
#include "boot/LoadScreen.h"
#include "boot/LoadScreenBuilder.h"
#include "boot/LoadingTutorial.h"
#include "catalogue/GameObjectManager.h"
#include "content/SaveManager.h"
#include "core/GlobalSettings.h"
#include "core/TellPlayer.h"
#include "economy/CoinsManager.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"
#include "engine/render/Environment.h"
#include "engine/render/Graphics.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "menu/GameModesLoader.h"
#include "menu/MainMenu.h"
#include "menu/MainPanelManager.h"
#include "menu/MapButton.h"
#include "menu/MarkNew.h"
#include "menu/ModeTile.h"
#include "menu/MyReviewManager.h"
#include "menu/RedeemCode.h"
#include "menu/ScreenSettings.h"
#include "menu/SettingsColor.h"
#include "modes/GameModeConfig.h"
#include "online/session/bl_RuntimeSettingsProfile.h"
#include "player/Character.h"
#include "player/MessageOnTheScreen.h"
#include "services/AppTelemetryActivator.h"
#include "vehicles/control/DisplaySwitches.h"

namespace game {
namespace {

class Menu : public MenuWorld {
public:
    explicit Menu(const std::filesystem::path& stored = {}) : MenuWorld(stored) { Open(); }
    void Open() {
        if (Preferences().GetInt("AgePopup_AgeSaved", -1) < 0) Preferences().SetInt("AgePopup_AgeSaved", 1);
        GetScenes().LoadNow("MainMenu");
        RunRealSeconds(0.5);
    }
};

TEST(MainMenu, OpensAMapAndComesBackAndOpensAnother) {
    Menu world;
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    for (const auto& [map, name] : {std::pair("Flatgrass", "Flatgrass"), {"BigCity", "Big City"}}) {
        world.Tap("PlayButton");
        world.Tap(std::string(map) + "MapButton");
        EXPECT_TRUE(LoadScreen::Instance()->IsActiveAndEnabled());
        EXPECT_EQ(LoadScreen::Instance()->mapNameTxt->GetText(), name);
        EXPECT_TRUE(world.RunUntil([&] { return !LoadScreen::Instance()->IsActiveAndEnabled(); }, 3.5f));
        EXPECT_EQ(GetScenes().Active().Name(), map);
        EXPECT_TRUE(Ombrevo::Kestrune::Character::Instance());
        EXPECT_EQ(Preferences().GetInt(map), 1) << "openings are counted";
        EXPECT_EQ(Environment::Current().stars, 0) << "the night belongs to the map where it was switched on";
        world.Tap("SettingsButton");
        world.Tap("NightSwitch");
        EXPECT_EQ(Environment::Current().stars, 1);
        world.Tap("SettingsCloseButton");
        world.Tap("MenuButton");
        EXPECT_TRUE(world.RunUntil([&] { return GetScenes().Active().Name() == "MainMenu"; }));
        EXPECT_EQ(GetScenes().Loaded().size(), 1u);
        EXPECT_FALSE(Ombrevo::Kestrune::Character::Instance());
    }
}

TEST(MainMenu, LetsThePlayerWalkOffAsSoonAsHeSeesTheMap) {
    Menu world;
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    world.Tap("PlayButton");
    world.Tap("LonegrassMapButton");
    Input().Press(Key::W);
    ASSERT_TRUE(world.RunUntil([] { return bool(Ombrevo::Kestrune::Character::Instance()); }));
    const Transform& player = Ombrevo::Kestrune::Character::Instance()->transform;
    world.RunFrames(2);
    const Vector3 start = player.Position();
    ASSERT_TRUE(world.RunUntil([&] { return !LoadScreen::Instance()->IsActiveAndEnabled(); }));
    EXPECT_LT(Vector3::Distance(start, player.Position()), 0.5f);
    world.RunSeconds(1);
    EXPECT_GT(Vector3::Distance(start, player.Position()), 3);
}

TEST(MainMenu, AsksForTheAgeOnce) {
    const TemporaryFolder player;
    {
        MenuWorld world(player.path);
        GetScenes().LoadNow("MainMenu");
        world.RunRealSeconds(0.5);
        EXPECT_FALSE(FindTapPoint("PlayButton")) << "the question lies above it";
        world.Drag("AgeSlider", 0.12f);
        world.Tap("AgeConfirmButton");
        EXPECT_TRUE(FindTapPoint("PlayButton"));
        EXPECT_EQ(Preferences().GetInt("AgePopup_SavedAge"), 12);
    }
    Menu world(player.path);
    EXPECT_TRUE(FindTapPoint("PlayButton"));
}

TEST(MainMenu, SettingsStay) {
    const TemporaryFolder player;
    Color chosen;
    {
        Menu world(player.path);
        EXPECT_FLOAT_EQ(GlobalSettings::LookSensitivity(), 0.2f);
        world.Tap("SettingsButton");
        world.RunRealSeconds(0.5);
        world.Drag("LookSensitivitySlider", 0.75f);
        world.Drag("VolumeSlider", 0.25f);
        world.Tap("VibrationSwitch");
        world.Drag("Hue", 0.02f);
        world.Tap("BackButton");
        world.RunRealSeconds(1.5);
        EXPECT_FALSE(world.IsShown("Settings")) << "a panel that was left is switched off";
        chosen = *SettingsColor::Saved();
        EXPECT_GT(chosen.r, chosen.b);
    }
    Menu world(player.path);
    EXPECT_NEAR(GlobalSettings::LookSensitivity(), 0.75f, 0.01f);
    EXPECT_NEAR(GlobalSettings::MainVolume(), 0.25f, 0.01f);
    EXPECT_FALSE(GlobalSettings::Vibration());
    world.Tap("SettingsButton");
    EXPECT_EQ(FindComponent<ColorPicker>()->GetColor(), chosen);
}

// The settings store the colour that they show when they close. It must not hide that of the gravity gun's skin.
TEST(MainMenu, SettingsThatWereOnlyLookedAtLeaveTheBeamToTheSkin) {
    Menu world;
    world.Tap("SettingsButton");
    world.RunRealSeconds(0.5);
    world.Tap("BackButton");
    world.RunRealSeconds(1.5);
    EXPECT_FALSE(SettingsColor::Saved());
}

TEST(MainMenu, PanelsThatFadeOutLetTouchesThrough) {
    Menu world;
    for (const char* button : {"PlayButton", "BackButton", "SettingsButton", "BackButton", "PlayButton"}) {
        EXPECT_TRUE(FindTapPoint(button)) << button;
        world.Tap(button);
        world.RunRealSeconds(0.4);
    }
}

TEST(MainMenu, ComesHomeWhenThePanelIsClosed) {
    Menu world;
    for (const char* panel : {"Settings", "Home"}) {
        world.RunRealSeconds(1.5);
        MainPanelManager::Instance()->OpenPanel(panel);
        world.RunRealSeconds(1.5);
        MainPanelManager::Instance()->ClosePanel(panel);
        EXPECT_FALSE(FindTapPoint("PlayButton"));
        EXPECT_TRUE(world.RunUntil([] { return FindTapPoint("PlayButton").has_value(); }, 1)) << panel;
        EXPECT_EQ(MainPanelManager::Instance()->currentPanelIndex, 0);
    }
}

TEST(MainMenu, BadgesGoOutWhenTheMapWasOpened) {
    const TemporaryFolder player;
    const auto isLit = [](const char* button) {
        const GameObject* badge = GameObject::Find(std::string(button) + "/NewBadge");
        return badge && badge->GetTransform().LocalScale().x > 0.5f;
    };
    {
        Menu world(player.path);
        world.RunRealSeconds(1);
        EXPECT_TRUE(isLit("PlayButton")) << "something new waits behind it";
        world.Tap("PlayButton");
        world.RunRealSeconds(0.5);
        EXPECT_TRUE(isLit("BigCityMapButton"));
        const auto cornerOf = [](const char* name) {
            Vector3 corners[4];
            GameObject::Find(name)->GetComponent<CanvasRect>()->GetWorldCorners(corners);
            return corners[2];
        };
        const Vector3 badge = cornerOf("BigCityMapButton/NewBadge"), tile = cornerOf("BigCityMapButton");
        EXPECT_TRUE(badge.x < tile.x && badge.y < tile.y) << "the list would cut it off";
        EXPECT_FALSE(isLit("FlatgrassMapButton"));
        GameObject::Find("BigCityMapButton")->GetComponent<MapButton>()->CheckMark();
        world.RunRealSeconds(0.5);
        EXPECT_FALSE(isLit("BigCityMapButton"));
        for (MapButton* map : FindComponents<MapButton>(true)) map->CheckMark();
    }
    Menu world(player.path);
    world.RunRealSeconds(1);
    EXPECT_FALSE(isLit("PlayButton"));
}

TEST(MainMenu, LeadsToFightersAndToThePlayersPage) {
    const TemporaryFolder player;
    for (const bool wasThere : {false, true}) {
        MenuWorld world(player.path);
        Platform().Configure(R"({"settings": {"communityAddress": "https://example.org/players"}})");
        Preferences().SetInt("AgePopup_AgeSaved", 1);
        GetScenes().LoadNow("MainMenu");
        world.RunRealSeconds(2);
        const GameObject* badge = GameObject::Find("FightersButton/NewBadge");
        EXPECT_EQ(badge && badge->GetTransform().LocalScale().x > 0.5f, !wasThere);
        world.Tap("CommunityButton");
        EXPECT_EQ(Platform().OpenedLinks(), std::vector<std::string>{"https://example.org/players"});
        world.Tap("FightersButton");
    }
}

TEST(GameModesLoader, ShowsWhatCanBePlayedBeforeWhatIsComing) {
    TestWorld world;
    Platform().remoteSettings.values["MODES_LIST"] = R"(["soon","c","unknown","a","b"])";
    Platform().remoteSettings.Request();
    Transform& list = GameObject::Create("List").GetTransform();
    Transform& border = GameObject::Create("Border").GetTransform();
    GameObject::Create("Modes").AddComponent<GameModesLoader>([&](GameModesLoader& modes) {
        modes.tabs = {{GameModesLoader::TabType::New, list, Resources().Load<GameObject>("Menu/GameMode")}};
        modes.soonBorder = border;
        for (const char* id : {"a", "b", "c", "soon"}) {
            modes.gameModes.emplace_back().gameModeId = id;
            modes.gameModes.back().gameModeName = id;
            modes.gameModes.back().locked = id == std::string("soon");
        }
    });
    ASSERT_TRUE(world.RunUntil([] { return *GameModesLoader::gameModesLoaded; }));
    std::string shown;
    for (const Transform* row : list.Children()) {
        shown += row == &border ? "| " : "";
        for (const Text* name : row->GetComponentsInChildren<Text>()) shown += name->GetText() + " ";
    }
    EXPECT_EQ(shown, "c a b | soon ");
    EXPECT_EQ(list.Children().size(), 4u) << "two modes share a row";
}

TEST(GameModesLoader, EachModeThatIsShippedCanBeOpened) {
    MenuWorld world;
    Platform().LoadSettings(Files::Root().string());
    Platform().remoteSettings.seconds = 3;
    Platform().remoteSettings.Request();
    Preferences().SetInt("AgePopup_AgeSaved", 1);
    GetScenes().LoadNow("MainMenu");
    world.RunRealSeconds(0.5);
    world.Tap("PlayButton");
    world.RunRealSeconds(0.5);
    world.Tap("BackButton");
    world.RunRealSeconds(3);
    world.Tap("PlayButton");
    ASSERT_TRUE(world.RunUntil([] { return *GameModesLoader::gameModesLoaded; }));
    const auto tiles = FindComponents<ModeTile>(true);
    EXPECT_GE(tiles.size(), 4u);
    for (const ModeTile* tile : tiles) {
        EXPECT_TRUE(tile->button->Interactable()) << tile->Name();
        EXPECT_TRUE(tile->picture->sprite) << tile->Name();
    }
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    const std::string map = tiles.front()->map->nameMap;
    tiles.front()->map->OnClick();
    EXPECT_TRUE(world.RunUntil([&] { return GetScenes().Active().Name() == map; }, 15));
}

TEST(RedeemCode, GivesCoinsOnce) {
    Menu world;
    GameObject::Create("Coins").AddComponent<CoinsManager>();
    Platform().remoteSettings.values["REDEEM_CODES"] = R"({"HELLO":"250","BROKEN":"many","low":"5"})";
    Platform().remoteSettings.Request();
    world.RunRealSeconds(1);
    const struct {
        const char* typed;
        int coins;
    } cases[] = {{"nothing", 0}, {"broken", 0}, {"low", 0}, {"hello", 250}, {"HELLO", 250}};
    for (const auto& [typed, coins] : cases) {
        world.Tap("RedeemCodeButton");
        world.RunRealSeconds(0.3);
        GameObject::Find("CodeInput")->GetComponent<InputField>()->SetText(typed);
        const Color& field = GameObject::Find("CodeInput")->GetComponent<Graphic>()->color;
        const Color usual = field;
        const int before = *CoinsManager::coins;
        world.Tap("RedeemButton");
        EXPECT_EQ(*CoinsManager::coins, coins) << typed;
        world.RunRealSeconds(0.1);
        EXPECT_EQ(field == usual, coins != before) << "a wrong code is answered by a flash";
        world.RunRealSeconds(0.4);
        EXPECT_EQ(field, usual);
        world.Tap("RedeemCloseButton");
        EXPECT_FALSE(FindComponent<RedeemCode>(true));
    }
}

TEST(LoadingTutorial, BeginsWithTheFirstTipAndNeverRepeatsItself) {
    const TemporaryFolder player;
    const auto tips = [] { return Resources().LoadAll<LoadingTutorialData>("Configs/LoadingTutorials"); };
    std::string last;
    for (int run = 0; run < 2; ++run) {
        TestWorld world(player.path);
        LoadScreen& screen = BuildLoadScreen();
        const auto shown = [&] { return screen.GetComponentInChildren<LoadingTutorial>()->_description->GetText(); };
        for (int time = 0; time < 10; ++time) {
            screen.gameObject.SetActive(true);
            if (last.empty())
                EXPECT_EQ(shown(), tips().front()->Description);
            else
                EXPECT_NE(shown(), last);
            last = shown();
            screen.gameObject.SetActive(false);
        }
        EXPECT_TRUE(AppTelemetryActivator::Service().Reports().back().json.ends_with(R"(":"None"})"));
    }
}

TEST(LoadScreen, ItsBarFillsOnTheWayIntoARoom) {
    TestWorld world;
    LoadScreen& screen = BuildLoadScreen();
    const auto map = GetScenes().Load("Flatgrass"), layer = GetScenes().Load("MainGameplay_Online", SceneMode::Added);
    map->allowActivation = false;
    screen.CoverRoom(map, layer, "Flatgrass");
    world.RunFrames(2);
    EXPECT_GT(screen.slider->Value(), 0.3f) << "building the map holds up the frames";
}

TEST(MyReviewManager, AsksOnTheSecondDayUntilItWorked) {
    const TemporaryFolder player;
    const struct {
        int day;
        const char* error;
        int shown;
    } starts[] = {{1, "", 0}, {1, "", 0}, {2, "Offline", 0}, {2, "", 1}, {2, "", 0}, {3, "", 0}};
    for (const auto& [day, error, shown] : starts) {
        TestWorld world(player.path);
        world.Time().SetDate(DateTime::FromParts(2026, 6, day, 12));
        Platform().store.reviewError = error;
        GameObject::Create("Review").AddComponent<MyReviewManager>();
        world.RunRealSeconds(1);
        EXPECT_EQ(Platform().store.reviewsShown, shown) << "day " << day << " " << error;
    }
}

TEST(MyReviewManager, AsksNobodyTwiceWhoCameBackToTheMenu) {
    const TemporaryFolder player;
    for (const auto& [day, shown] : {std::pair(1, 0), {1, 1}, {1, 0}, {2, 0}}) {
        TestWorld world(player.path);
        world.Time().SetDate(DateTime::FromParts(2026, 6, day, 12));
        GameObject::Create("Review").AddComponent<MyReviewManager>();
        GameObject::Create("Review").AddComponent<TarnwickOnline::MyReviewManager>();
        world.RunRealSeconds(1);
        EXPECT_EQ(Platform().store.reviewsShown, shown) << "day " << day;
    }
}

TEST(MainPanelManager, KnowsTheWayBack) {
    TestWorld world;
    GameObject& object = GameObject::Create("Panels");
    object.SetActive(false);
    auto& panels = object.AddComponent<MainPanelManager>();
    for (const char* name : {"Home", "Shop", "Cloud"})
        panels.panels.push_back({name, GameObject::Create(name), {}, {}});
    const auto open = [&] {
        std::string names;
        for (const auto& panel : panels.panels)
            if (panel.panelObject->ActiveSelf()) names += panel.panelName + " ";
        return names;
    };
    object.SetActive(true);
    EXPECT_EQ(open(), "Home ");
    EXPECT_TRUE(panels.TryOpenPanel("Shop"));
    EXPECT_FALSE(panels.TryOpenPanel("Shop"));
    EXPECT_EQ(open(), "Home Shop ") << "the old one fades out";
    world.RunRealSeconds(1.1);
    EXPECT_EQ(open(), "Shop ");
    panels.OpenPanel("Cloud", true);  // opens over the shop, which stays open
    world.RunRealSeconds(1.1);
    EXPECT_EQ(open(), "Shop Cloud ");
    panels.OpenPreLastPanel();
    world.RunRealSeconds(1.1);
    EXPECT_EQ(open(), "Shop ");
    panels.PrevPage();
    panels.PrevPage();
    EXPECT_EQ(panels.currentPanelIndex, 0);
    panels.ClosePanel("Home");
    panels.OpenFirstTab();
    EXPECT_EQ(panels.currentPanelIndex, 0);
}

TEST(TellPlayer, IsReadInTheMenuOnAMapAndOverItsWindows) {
    MenuWorld world;
    const auto shown = [] {
        const GameObject* line = GameObject::Find("Line");
        return line ? line->GetComponent<Text>()->GetText() : "";
    };
    for (const char* line : {"Coins are damaged", "Coins are damaged", "Rewards are damaged"}) TellPlayer(line);
    world.RunRealSeconds(9);
    EXPECT_EQ(shown(), "") << "there is no screen yet";
    Preferences().SetInt("AgePopup_AgeSaved", 1);
    GetScenes().LoadNow("MainMenu");
    for (const char* line : {"Coins are damaged", "Rewards are damaged", ""}) {
        world.RunRealSeconds(2);
        EXPECT_EQ(shown(), line);
        world.RunRealSeconds(3.1);
    }

    GetScenes().LoadNow("Flatgrass");
    GetScenes().Load("MainGameplay", SceneMode::Added);
    world.RunRealSeconds(1);
    TellPlayer("Nothing can be stored");
    world.RunRealSeconds(2);
    EXPECT_EQ(MessageOnTheScreen::Instance()->message->GetText(), "Nothing can be stored");
    EXPECT_EQ(shown(), "") << "once is enough";
    world.Tap("SettingsButton");
    world.RunRealSeconds(0.5);
    EXPECT_EQ(shown(), "Nothing can be stored");
    world.RunRealSeconds(3);
    EXPECT_EQ(shown(), "");
}

TEST(ScreenSettings, AreChosenInTheMenuAndAtTheWheelAndKept) {
    const TemporaryFolder folder;
    {
        Menu world(folder.path);
        Preferences().SetInt("Quality", 1);  // as chosen in the settings while driving
        for (const char* control : {"SettingsButton", "ScreenButton", "QualityButton", "FrameRateButton"})
            world.Tap(control);
        EXPECT_EQ(Graphics().Quality(), 2);
        EXPECT_EQ(Preferences().GetInt("Quality"), 2);
        EXPECT_EQ(Graphics().frameCap, 30);
    }
    TestWorld world(folder.path);
    ScreenSettings::Apply();
    EXPECT_EQ(Graphics().Quality(), 2);
    auto& quality = Widgets::MakeButton(CreateCanvas("Help").gameObject, "Quality", "");
    auto& frames = Widgets::MakeButton(CreateCanvas("Help").gameObject, "Frames", "");
    const auto label = [](Button& button) { return Ref<Text>(button.GetComponentInChildren<Text>()); };
    auto& first = quality.gameObject.AddComponent<Trundor::QualitySwitch>(
        [&](Trundor::QualitySwitch& made) { made.CurrentFpsText = label(quality); });
    auto& second = frames.gameObject.AddComponent<Trundor::TargetFrameSwitch>(
        [&](Trundor::TargetFrameSwitch& made) { made.CurrentFpsText = label(frames); });
    world.RunFrames(2);
    EXPECT_EQ(first.CurrentFpsText->GetText(), "Quality: Medium");
    EXPECT_EQ(second.CurrentFpsText->GetText(), "Max FPS: 30") << "what was chosen counts more than the usual 60";
    Pointer pointer;
    first.OnPointerClick(pointer);
    second.OnPointerClick(pointer);
    auto& settings = TarnwickOnline::bl_RuntimeSettingsProfile::Current();
    EXPECT_EQ(settings.Get<int>("Quality"), 3);
    EXPECT_EQ(settings.Get<int>("Frame Rate"), 60);
    EXPECT_EQ(Graphics().frameCap, 60);
}

}  // namespace
}  // namespace game
