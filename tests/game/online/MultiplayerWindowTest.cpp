#include <gtest/gtest.h>

#include "content/DlcManager.h"
#include "content/DownloadableObject.h"
#include "core/Saves.h"
#include "engine/base/EnumNames.h"
#include "engine/base/UniqueRandom.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Widgets.h"
#include "online/lobby/GameModeVisibility.h"
#include "online/lobby/MainMenu.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/lobby/MultiplayerWindowModule_Create.h"
#include "online/lobby/MultiplayerWindowModule_Servers.h"
#include "online/lobby/MultiplayerWindowServerItem.h"
#include "online/lobby/MultiplayerWindowServerMap.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "player/NewMarksManager.h"
#include "support/TestRoom.h"

namespace game {
namespace {

using namespace TarnwickOnline;

// Players who look for a room through the window of the main menu, with their fingers.
class Menus : public TestRoom {
public:
    static constexpr int finger = CanvasSystem::FirstByName;

    explicit Menus(int players) : TestRoom(players) {
        for (int player = 0; player < players; ++player) {
            auto as = As(player);
            UniqueRandom().SetSeed(uint64_t(player) + 1);
            Preferences().SetInt("AgePopup_AgeSaved", 1);
            Platform().device.networkCountry = "";
            GameObject::Create("NetCore").AddComponent<NetCore>();
            GetScenes().LoadNow("MainMenu");
        }
        RunSeconds(1);
    }

    MultiplayerWindow& Window(int player) {
        auto as = As(player);
        return *MultiplayerWindow::Instance();
    }
    bool CanTap(int player, std::string_view control) {
        auto as = As(player);
        return FindTapPoint(control).has_value();
    }
    void Tap(int player, std::string_view control) {
        ASSERT_TRUE(RunUntil([&] { return CanTap(player, control); })) << control << " of player " << player;
        Press(player, control);
        Release(player);
    }
    void Press(int player, std::string_view control) {
        auto as = As(player);
        Input().TouchDown(finger, *FindTapPoint(control));
        RunSeconds(0.05);
    }
    void Release(int player) {
        auto as = As(player);
        Input().TouchUp(finger);
        RunSeconds(0.05);
    }
    void Type(int player, std::string_view field, std::string_view text) {
        auto as = As(player);
        GameObject::Find(field)->GetComponent<InputField>()->SetText(text);
    }
    bool Enabled(int player, std::string_view button) {
        auto as = As(player);
        return GameObject::Find(button)->GetComponent<Button>()->Interactable();
    }
    void Open(int player) { Tap(player, "MultiplayerWindowButton"); }
    void OpenCreateTab(int player) {
        Open(player);
        Tap(player, "MultiplayerPlayButton");
        Tap(player, "CreateTab");
    }
    // Taps the room in the window's list of all rooms.
    void TapRoom(int player, const std::string& room) {
        Open(player);
        Tap(player, "MultiplayerRoomsTab");
        ASSERT_TRUE(RunUntil([&] { return Row(player, room); })) << room;
        auto as = As(player);
        Input().TouchDown(finger, *FindTapPoint(*Row(player, room)->GetComponent<CanvasRect>()));
        RunSeconds(0.05);
        Release(player);
    }
    MultiplayerWindowServerItem* Row(int player, const std::string& room) {
        auto as = As(player);
        for (auto* row : FindComponents<MultiplayerWindowServerItem>())
            if (row->_name->GetText() == room) return row;
        return nullptr;
    }
    // Where the player ends up: the map that he plays on, or the text of the error in the menu, which is closed.
    std::string End(int player) {
        auto as = As(player);
        RunUntil([&] { return GetScenes().Active().Name() != "MainMenu" || FindTapPoint("ConnectionErrorButton"); }, 5);
        if (GetScenes().Active().Name() != "MainMenu") return GetScenes().Active().Name();
        if (!FindTapPoint("ConnectionErrorButton")) return "";
        const std::string text = MultiplayerWindow::Instance()->connectionErrorText->GetText();
        Tap(player, "ConnectionErrorButton");
        return text;
    }
};

TEST(MultiplayerWindow, BringsPlayersTogetherWithOneTap) {
    Menus game(3);
    game.OpenCreateTab(0);
    EXPECT_FALSE(game.CanTap(0, "BotsSwitch")) << "only teams play with bots";
    game.Tap(0, "ServerMap_Flatgrass");
    EXPECT_EQ(game.End(0), "Flatgrass");
    const std::string room = game.Client(0).CurrentRoom()->Name();
    EXPECT_TRUE(room.starts_with("Player_") && room.find(" Public Server #") != room.npos) << room;
    EXPECT_EQ(game.Client(0).CurrentRoom()->Capacity(), 6);

    game.TapRoom(1, room);
    EXPECT_EQ(game.End(1), "Flatgrass");
    game.OpenCreateTab(2);
    game.RunSeconds(1.5);  // until the list is there
    game.Tap(2, "ServerMap_Flatgrass");
    EXPECT_EQ(game.End(2), "Flatgrass");
    EXPECT_EQ(game.Client(0).CurrentRoom()->PlayerCount(), 3);

    // Back in the menu, the next match begins in the same way.
    game.Tap(2, "MenuButton");
    game.RunSeconds(1);
    EXPECT_FALSE(game.Client(2).InRoom());
    game.TapRoom(2, room);
    EXPECT_EQ(game.End(2), "Flatgrass");
    auto as = game.As(2);
    EXPECT_TRUE(NetCore::IsOnline());
}

TEST(MultiplayerWindow, BringsFriendsTogetherWhoTapAtTheSameMoment) {
    Menus game(2);
    for (int player : {0, 1}) game.OpenCreateTab(player);
    game.RunSeconds(1.5);
    for (int player : {0, 1}) game.Tap(player, "ServerMap_Flatgrass");
    for (int player : {0, 1}) EXPECT_EQ(game.End(player), "Flatgrass");
    EXPECT_EQ(game.Client(0).CurrentRoom()->PlayerCount(), 2);
}

TEST(MultiplayerWindow, ATapOnAMapWorksThoughTheFriendWhoTappedFirstLeavesAtOnce) {
    Menus game(2);
    for (int player : {0, 1}) game.OpenCreateTab(player);
    game.RunSeconds(1.5);
    game.Tap(0, "ServerMap_Flatgrass");
    ASSERT_TRUE(game.RunUntil([&] { return game.Client(0).InRoom(); }));
    {
        auto as = game.As(1);
        Input().TouchDown(1, *FindTapPoint("ServerMap_Flatgrass"));
        game.Step();
        Input().TouchUp(1);
    }
    ASSERT_TRUE(game.RunUntil([&] { return game.Client(1).State() == ClientState::EnteringRoom; }));
    game.Client(0).LeaveRoom();
    game.Client(0).SendNow();
    EXPECT_EQ(game.End(1), "Flatgrass");
}

// Such as behind a firewall that lets only the lobby through.
TEST(MultiplayerWindow, SaysSoonThatNoRoomCanBeReached) {
    Menus game(1);
    game.OpenCreateTab(0);
    game.RunSeconds(1.5);
    {
        auto as = game.As(0);
        Input().TouchDown(1, *FindTapPoint("ServerMap_Flatgrass"));
        game.Step();
        Input().TouchUp(1);
    }
    game.RunUntil(
        [&] {
            game.SetLine(0, game.Client(0).State() == ClientState::EnteringRoom ? 1000 : 0);
            return game.CanTap(0, "ConnectionErrorButton");
        },
        30);
    EXPECT_EQ(game.End(0), "This room is closed.");
}

TEST(MultiplayerWindow, ListsTheRoomsAlsoAfterALookIntoTheLobby) {
    Menus game(2);
    game.OpenCreateTab(0);
    game.Tap(0, "ServerMap_Flatgrass");
    EXPECT_EQ(game.End(0), "Flatgrass");
    game.Tap(1, "MultiplayerButton");
    game.RunSeconds(1);
    game.Tap(1, "LobbyBackButton");
    game.TapRoom(1, game.Client(0).CurrentRoom()->Name());
    EXPECT_EQ(game.End(1), "Flatgrass");
}

// All players have one network address, and one of them was voted out.
TEST(MultiplayerWindow, ATapOnAMapLeadsPastRoomsThatRefuseHim) {
    Menus game(4);
    const auto tapMap = [&](int player) {
        game.OpenCreateTab(player);
        game.RunSeconds(1.5);  // until the list is there
        game.Tap(player, "ServerMap_Flatgrass");
        EXPECT_EQ(game.End(player), "Flatgrass");
        return game.Client(player).InRoom() ? game.Client(player).CurrentRoom()->Name() : "";
    };
    const std::string room = tapMap(0);
    EXPECT_EQ(tapMap(1), room);
    {
        auto as = game.As(0);
        Realtime().CurrentRoom()->VoteOut(2);
    }
    game.RunSeconds(3);
    game.TapRoom(3, room);
    EXPECT_EQ(game.End(3), "Somebody from your network was voted out of this room: try again in five minutes.");
    {
        auto as = game.As(2);
        PellionCOnline::Saves::Saves::Current().Nickname = "Brother";
    }
    const std::string next = tapMap(2);
    EXPECT_NE(next, room);
    EXPECT_TRUE(game.RunUntil([&] { return game.Row(3, next); })) << "his list goes on";
    game.Tap(3, "MultiplayerCloseButton");
    EXPECT_EQ(tapMap(3), next);
}

TEST(MultiplayerWindow, ATapOnAMapLeadsIntoTheChosenMode) {
    for (const GameMode mode : EnumValues<GameMode>()) {
        SCOPED_TRACE(NameOf(mode));
        Menus game(2);
        const auto choose = [&](int player) {
            game.Open(player);
            game.Tap(player, NameOf(mode));
            game.Tap(player, "MultiplayerPlayButton");
        };
        choose(0);
        game.Tap(0, "CreateTab");
        game.RunSeconds(0.5);
        std::string map;
        {
            auto as = game.As(0);
            map = game.Window(0)
                      ._modules.Create->_mapsRoot->Children()
                      .front()
                      ->gameObject.GetComponent<MultiplayerWindowServerMap>()
                      ->MapInfo.Id;
            // In the city and on the soccer pitch the mode follows from the map alone.
            const bool isFree =
                MultiplayerRoomPlayerLimits::NormalizeMode(GameMode::FreeMode, map) == GameMode::FreeMode;
            const char* other = mode == GameMode::KelvaryMod ? "FreeMode" : "KelvaryMod";
            if (isFree)
                NetCore::Instance()->OnRoomList({{.name = "Others",
                                                  .players = 3,
                                                  .capacity = 10,
                                                  .properties = {{"MapName", map}, {"GameMode", other}}}});
        }
        game.Tap(0, "ServerMap_" + map);
        ASSERT_TRUE(game.RunUntil([&] { return game.Client(0).InRoom(); }));
        const Room& room = *game.Client(0).CurrentRoom();
        EXPECT_EQ(room.Get<std::string>("GameMode"), NameOf(mode));
        choose(1);
        EXPECT_TRUE(game.RunUntil([&] { return game.Row(1, room.Name()); }));
    }
}

// A match begins through the window, then through the lobby, and once more through each.
TEST(OnlineMenu, BothDoorsLeadIntoTheNextMatch) {
    Menus game(1);
    for (const bool lobby : {false, true, false, true}) {
        SCOPED_TRACE(lobby ? "lobby" : "window");
        if (lobby) {
            game.Tap(0, "MultiplayerButton");
            game.Tap(0, "CreateLobbyButton");
            game.Tap(0, "ReadyButton");
        } else {
            game.OpenCreateTab(0);
            game.Tap(0, "ServerMap_Flatgrass");
        }
        ASSERT_TRUE(game.RunUntil([&] { return game.CanTap(0, "MenuButton"); }, 15));
        {
            auto as = game.As(0);
            EXPECT_TRUE(NetCore::IsOnline());
            EXPECT_EQ(GetScenes().Active().Name(), "Flatgrass");
            EXPECT_TRUE(NetPlayer::Instance());
        }
        game.Tap(0, "MenuButton");
        game.RunSeconds(1);
        auto as = game.As(0);
        EXPECT_EQ(GetScenes().Active().Name(), "MainMenu");
        EXPECT_FALSE(NetCore::IsOnline());
    }
}

TEST(OnlineMenu, AsksForANameThatOthersCanRead) {
    Menus game(1);
    using PellionCOnline::Saves::Saves;
    game.Tap(0, "NicknameButton");
    for (const auto& [name, isLongEnough] : {std::pair("  Anna ", false), {"Оля", false}, {"Ольга", true}}) {
        game.Type(0, "NicknameField", name);
        game.RunSeconds(0.1);
        EXPECT_EQ(game.Enabled(0, "SaveNicknameButton"), isLongEnough) << name;
        auto as = game.As(0);
        EXPECT_EQ(!GameObject::Find("NicknameWarning"), isLongEnough) << name;
    }
    game.Type(0, "NicknameField", " <b>Anna</b> ");
    game.RunSeconds(0.1);
    game.Tap(0, "SaveNicknameButton");
    EXPECT_FALSE(game.CanTap(0, "SaveNicknameButton"));
    auto as = game.As(0);
    EXPECT_EQ(Saves::Current().Nickname, "<b>Anna</b>");
    EXPECT_EQ(Realtime().Me().Nickname(), "<b>Anna</b>");
    EXPECT_EQ(FindComponent<NicknameHolder>()->label->GetText(), AsTyped("<b>Anna</b>")) << "as he typed it";
}

TEST(OnlineMenu, OffersDownloadsAlsoInARoom) {
    Menus game(1);
    game.OpenCreateTab(0);
    game.Tap(0, "ServerMap_Flatgrass");
    EXPECT_EQ(game.End(0), "Flatgrass");
    game.Tap(0, "DownloadsButton");
    EXPECT_TRUE(game.CanTap(0, "DownloadsCloseButton"));
    {
        auto as = game.As(0);
        const auto& cards = DlcManager::Instance()->downloadableObjects;
        EXPECT_FALSE(cards.empty());
        for (const auto& card : cards) {
            EXPECT_FALSE(card->isAds()) << card->objectName;
            EXPECT_EQ(card->statusTxt->GetText(), NameOf(card->category)) << card->objectName;
        }
    }
    game.Tap(0, "DownloadsCloseButton");
    EXPECT_FALSE(game.CanTap(0, "DownloadsCloseButton"));
    EXPECT_TRUE(game.CanTap(0, "DownloadsButton"));
}

TEST(MultiplayerWindow, SaysWhyARoomIsNotEnteredAndTheNextTapWorks) {
    Menus game(4);
    const auto create = [&](int player, const char* name, const char* password) {
        game.OpenCreateTab(player);
        game.Type(player, "ServerNameField", name);
        game.Tap(player, "ServerMap_Flatgrass");  // with a name typed in, a tap on a map only selects it
        if (*password) {
            game.Tap(player, "PrivateSwitch");
            game.Type(player, "ServerPasswordField", password);
        }
        game.Tap(player, "CreateServerButton");
    };
    // Names that are refused, and a room without a map.
    for (const char* name : {"ab ", "12345"}) {
        create(0, name, "");
        EXPECT_TRUE(game.Window(0)._modules.Create->_nameWarning->ActiveInHierarchy()) << name;
        game.Tap(0, "MultiplayerCloseButton");
    }
    game.OpenCreateTab(0);
    const auto asksForMap = [&] { return game.Window(0)._modules.Create->_mapWarning->ActiveInHierarchy(); };
    game.Type(0, "ServerNameField", "our room");
    game.Tap(0, "CreateServerButton");
    EXPECT_TRUE(asksForMap());
    game.Tap(0, "ServerMap_Flatgrass");
    EXPECT_FALSE(asksForMap());
    game.Tap(0, "MultiplayerCloseButton");
    create(0, "our room", "sesame");
    EXPECT_EQ(game.End(0), "Flatgrass");

    create(1, "our room", "");
    EXPECT_EQ(game.End(1), "There is already a room with this name.");
    game.Tap(1, "MultiplayerCloseButton");
    game.TapRoom(1, "our room");
    for (const char* wrong : {"", "sesame "}) {
        game.Type(1, "PasswordField", wrong);
        game.Tap(1, "PasswordJoinButton");
        game.Settle();
        EXPECT_TRUE(game.CanTap(1, "PasswordJoinButton")) << "the popup stays";
        EXPECT_EQ(game.End(1), "");
    }
    {
        auto as = game.As(1);
        Input().Type("sesame");  // the text field still receives the keys
    }
    game.RunSeconds(0.1);
    game.Tap(1, "PasswordJoinButton");
    EXPECT_EQ(game.End(1), "Flatgrass");

    // The room fills up, or ends, while somebody looks at it.
    {
        auto as = game.As(0);
        Realtime().CurrentRoom()->SetCapacity(2);
    }
    game.TapRoom(2, "our room");
    game.Type(2, "PasswordField", "sesame");
    game.Tap(2, "PasswordJoinButton");
    EXPECT_EQ(game.End(2), "This room is full.");
    game.Tap(2, "MultiplayerCloseButton");

    // The player closes the window before the answer arrives.
    game.OpenCreateTab(3);
    game.Press(3, "ServerMap_Flatgrass");
    {
        auto as = game.As(3);
        Input().TouchUp(Menus::finger);
        game[3].Step(0.02);
        MultiplayerWindow::Instance()->Hide();
    }
    game.Settle();
    EXPECT_FALSE(game.Client(3).InRoom());
    game.OpenCreateTab(3);
    game.Tap(3, "ServerMap_Flatgrass");
    EXPECT_EQ(game.End(3), "Flatgrass");
}

TEST(MultiplayerWindow, ATapOnAMapPlaysForAPlayerWhoGivesUpARoomOfHisOwn) {
    Menus game(1);
    game.OpenCreateTab(0);
    game.Type(0, "ServerNameField", "our room");
    game.Tap(0, "ServerMap_Flatgrass");
    const auto asksForPassword = [&] { return game.Window(0)._modules.Create->_passwordWarning->ActiveSelf(); };
    game.Tap(0, "PrivateSwitch");
    game.Tap(0, "CreateServerButton");
    EXPECT_TRUE(asksForPassword());
    game.Tap(0, "PrivateSwitch");
    EXPECT_FALSE(asksForPassword());
    game.Tap(0, "ServerNameField");
    game.Type(0, "ServerNameField", "");
    game.Tap(0, "ServerMap_Flatgrass");
    EXPECT_EQ(game.End(0), "Flatgrass");
}

TEST(MultiplayerWindow, ARoomKeepsItsMapWhileThePlayerTypesAnotherName) {
    Menus game(1);
    game.OpenCreateTab(0);
    game.Type(0, "ServerNameField", "12345");
    game.Tap(0, "ServerMap_Flatgrass");
    game.Tap(0, "CreateServerButton");
    EXPECT_TRUE(game.CanTap(0, "CreateServerButton")) << "a name must not look like a code";
    game.Tap(0, "ServerNameField");
    game.Type(0, "ServerNameField", "");
    game.Type(0, "ServerNameField", "our room");
    game.Tap(0, "CreateServerButton");
    EXPECT_EQ(game.End(0), "Flatgrass");
}

TEST(MultiplayerWindow, MarksNewMapsUntilTheyWereChosen) {
    Menus game(1);
    game.OpenCreateTab(0);
    const auto expectMarks = [&](const std::string& chosen) {
        game.RunSeconds(0.5);
        auto as = game.As(0);
        const auto maps = FindComponents<MultiplayerWindowServerMap>();
        EXPECT_GT(maps.size(), 5);
        for (const auto* map : maps) {
            const GameObject& badge = map->_markNew->markImg->gameObject;
            const bool isSeen = badge.ActiveSelf() && badge.GetTransform().LocalScale().x > 0.5f;
            EXPECT_EQ(isSeen, map->MapInfo.IsNew && map->MapInfo.Id != chosen) << map->MapInfo.Id;
        }
    };
    expectMarks("");
    game.Type(0, "ServerNameField", "our room");
    game.Tap(0, "ServerMap_BigCity");
    expectMarks("BigCity");
    // On a slow start the menu looks for its badges only now.
    {
        auto as = game.As(0);
        NewMarksManager::Instance()->Inititialize();
    }
    expectMarks("BigCity");
}

TEST(MultiplayerWindow, TellsThatARoomsMapIsUnknownHere) {
    Menus game(2);
    game.OpenCreateTab(0);
    game.Tap(0, "ServerMap_Flatgrass");
    EXPECT_EQ(game.End(0), "Flatgrass");
    std::string room;
    {
        auto as = game.As(0);
        room = Realtime().CurrentRoom()->Name();
        Realtime().CurrentRoom()->Set("MapName", "Atlantis");
    }
    game.Settle();
    game.TapRoom(1, room);
    EXPECT_EQ(game.End(1), "This room's map isn't in your version of the game.");
    EXPECT_FALSE(game.Client(1).InRoom());
}

TEST(MultiplayerWindow, IsOnlyForThoseWhoCanPlayWithOthers) {
    struct Case {
        const char *minimum, *country, *language;
        bool internet;
        const char* popup;  // button of the popup that the player sees; null: the window opens
        bool asksForCountry = false;
    };
    for (const Case& each :
         {Case{"0", "us", "en", true, nullptr}, Case{"99.0", "us", "en", true, "NeedUpdateButton"},
          Case{"0", "HK", "en", true, "ConnectionErrorButton"}, Case{"0", "cn", "en", true, "ConnectionErrorButton"},
          Case{"0", "us", "zh-TW", true, "ConnectionErrorButton"},
          Case{"0", "us", "en", false, "ConnectionErrorButton"}, Case{"0", "", "zh-CN", true, nullptr},
          Case{"0", "", "zh-CN", true, "ConnectionErrorButton", true}}) {
        SCOPED_TRACE(std::string(each.minimum) + each.country + each.language);
        Menus game(1);
        auto as = game.As(0);
        Platform().remoteSettings.values["MIN_VERSION"] = each.minimum;
        Platform().remoteSettings.Request();
        Platform().device.language = each.language;
        // The service that knows the country has not answered yet.
        if (each.asksForCountry) Platform().settings["countryService"] = "https://127.0.0.1:1";
        game.Window(0).locationData.country = each.country;
        game.RunSeconds(1);
        if (!each.internet) {
            Web().SetReachable(false);
            Realtime().settings.server = "rooms.example.org:27400";
        }
        game.RunSeconds(1);
        game.Open(0);
        game.RunSeconds(1);
        EXPECT_EQ(game.CanTap(0, "MultiplayerPlayButton"), !each.popup);
        EXPECT_TRUE(!each.popup || game.CanTap(0, each.popup));
        EXPECT_EQ(NetCore::IsOnline(), !each.popup) << "a map that he opens next is his alone";
    }
    const auto isAtLeast = MultiplayerWindow::IsAtLeast;
    EXPECT_TRUE(isAtLeast("1.3.0", "1.2.10"));
    EXPECT_FALSE(isAtLeast("1.2.10", "1.3.0"));
    EXPECT_TRUE(isAtLeast("1.2.10", "1210"));
    EXPECT_FALSE(isAtLeast("1.3.0", "131"));
}

TEST(MultiplayerWindow, TellsWhenTheLineIsCut) {
    Menus game(1);
    game.OpenCreateTab(0);
    game.Server().Stop();
    auto as = game.As(0);
    for (int frame = 0; frame < 20; ++frame) game[0].Step(0.02);
    EXPECT_TRUE(FindTapPoint("ConnectionErrorButton"));
    EXPECT_FALSE(game.Window(0)._window->ActiveSelf());
    EXPECT_FALSE(NetCore::IsOnline());
    game.Server().Open();
    Realtime().settings.server = game.Address();
    game.Tap(0, "ConnectionErrorButton");
    game.Open(0);
    EXPECT_TRUE(game.RunUntil([&] { return game.CanTap(0, "MultiplayerPlayButton"); }));
}

TEST(MultiplayerWindow, EscapeClosesTheListOfRegionsAndThenTheWindow) {
    Menus game(1);
    game.Open(0);
    game.Tap(0, "Regions");
    auto as = game.As(0);
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    const auto& regions = *FindComponent<DropDown>();
    const int chosen = regions.Value();
    EXPECT_TRUE(regions.IsOpen());
    for (const bool isLast : {false, true}) {
        Input().GoBack();
        game.RunSeconds(0.5);
        EXPECT_FALSE(regions.IsOpen());
        EXPECT_EQ(regions.Value(), chosen);
        EXPECT_EQ(game.CanTap(0, "Regions"), !isLast);
    }
}

TEST(MultiplayerWindow, GoesStraightToTheMapsForQuickPlay) {
    Menus game(1);
    auto as = game.As(0);
    game.Window(0).PlayAutoOnline();
    game.RunSeconds(1);
    EXPECT_TRUE(game.CanTap(0, "ServerMap_Flatgrass"));
    EXPECT_FALSE(game.CanTap(0, "MultiplayerBackButton"));
    game.RunSeconds(12);
    EXPECT_FALSE(game.CanTap(0, "ConnectionErrorButton")) << "he was connected in time";
}

TEST(ServerList, KeepsEachRowWithItsRoomHoweverManyThereAre) {
    Menus game(1);
    auto as = game.As(0);
    game.Open(0);
    game.Tap(0, "MultiplayerRoomsTab");
    const auto hint = [] { return GameObject::Find("Servers")->GetTransform().Find("Empty")->GetComponent<Text>(); };
    EXPECT_NE(hint()->GetText().find("Choose a mode"), std::string::npos) << "there is no button for a new room here";
    std::vector<RoomInfo> rooms;
    const auto add = [&](const std::string& name, const char* mode) {
        rooms.push_back(
            {.name = name, .players = 3, .capacity = 10, .properties = {{"MapName", "School"}, {"GameMode", mode}}});
    };
    for (int i = 1000; i < 2000; ++i) add("room " + std::to_string(i), i % 2 ? "KelvaryMod" : "FreeMode");
    NetCore& core = *NetCore::Instance();
    core.OnRoomList(rooms);
    game.RunSeconds(0.1);
    const auto* row = game.Row(0, "room 1001");
    ASSERT_TRUE(row);
    EXPECT_EQ(row->_players->GetText() + row->_mapName->GetText() + row->_gameMode->GetText(), "3/10SchoolKelvary Mod");
    EXPECT_LT(FindComponents<MultiplayerWindowServerItem>().size(), 12u);

    // New rows appear above the row while the finger is on it. The player still gets the room that he has touched.
    Input().TouchDown(Menus::finger, *FindTapPoint(*row->GetComponent<CanvasRect>()));
    game.RunSeconds(0.05);
    core.OnRoomList({{.name = "room 0", .properties = {}}, {.name = "room 1000", .removed = true, .properties = {}}});
    game.RunSeconds(0.05);
    game.Release(0);
    EXPECT_EQ(NetCore::LastSelectedRoom().Name, "room 1001");
    EXPECT_EQ(game.End(0), "This room is closed.");
    EXPECT_TRUE(game.Row(0, "room 0"));
    EXPECT_EQ(game.Row(0, "room 1001"), row);

    // New rows appear under a finger that drags the list, also while rooms change.
    const auto& servers = *game.Window(0)._modules.Servers;
    Vector2 place = *FindTapPoint(*game.Row(0, "room 1003")->GetComponent<CanvasRect>());
    Input().TouchDown(Menus::finger, place);
    for (int players = 1; players < 10; ++players) {
        Input().TouchMove(Menus::finger, place += Vector2(0, 40));
        core.OnRoomList({{.name = "room 0", .players = players, .properties = {}}});
        game.RunSeconds(0.05);
    }
    const size_t top = size_t(servers._itemsRoot->AnchoredPosition().y / servers.RowStep);
    EXPECT_GT(top, 2u);
    for (size_t i = top; i < top + 5; ++i) EXPECT_TRUE(game.Row(0, servers.CurrentRooms[i].Name)) << i - top;
    game.Release(0);
    servers._list->SetPosition({0, 1});

    // With a mode chosen, only the rooms of that mode are listed.
    game.Tap(0, "MultiplayerModesTab");
    game.Tap(0, "FreeMode");
    game.Tap(0, "MultiplayerPlayButton");
    EXPECT_TRUE(game.RunUntil([&] { return game.Row(0, "room 1002"); }));
    EXPECT_FALSE(game.Row(0, "room 1001"));
    EXPECT_EQ(hint()->GetText().find("Choose a mode"), std::string::npos);
}

TEST(GameModeVisibility, FollowsTheRoom) {
    TestWorld world;
    GameObject& car = GameObject::Create("MobileUICar");
    const auto isShown = [&]<class T>(GameMode mode, const char* name, T*) {
        GameObject& object = GameObject::Create(name, &car.GetTransform());
        object.AddComponent<T>([&](T& part) { part._targeMode = mode; });
        return object.ActiveSelf();
    };
    constexpr HideIfGameModeIs* hide = nullptr;
    constexpr ShowIfGameModeIs* show = nullptr;
    NetCore::LastSelectedRoom().Mode = GameMode::Soccer;
    EXPECT_TRUE(isShown(GameMode::Soccer, "Catalogue", hide)) << "offline nothing changes";
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    EXPECT_FALSE(isShown(GameMode::Soccer, "Catalogue", hide));
    EXPECT_TRUE(isShown(GameMode::Soccer, "ButtonExit", hide));
    EXPECT_TRUE(isShown(GameMode::FreeMode, "Catalogue", hide));
    EXPECT_TRUE(isShown(GameMode::Soccer, "Score", show));
    EXPECT_FALSE(isShown(GameMode::FreeMode, "Score", show));

    CanvasRect& rect = Widgets::Place(CreateCanvas("Hud").gameObject, "Bar");
    const auto widthIn = [&](const char* map) {
        rect.SetSize({100, 20});
        NetCore::LastSelectedRoom() = {.Mode = GameMode::RolePlay, .MapName = map};
        GameObject::Create("Resizer").AddComponent<ResizeRectIfGameModeIs>([&](ResizeRectIfGameModeIs& resizer) {
            resizer._target = rect;
            resizer._targetMode = GameMode::RolePlay;
            resizer._targetWidth = 300;
        });
        return rect.Size().x;
    };
    EXPECT_EQ(widthIn("Rp_City"), 300);
    EXPECT_EQ(widthIn("Flatgrass"), 100);
}

}  // namespace
}  // namespace game
