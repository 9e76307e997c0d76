#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "content/VeltroServer.h"
#include "core/Layers.h"
#include "core/Saves.h"
#include "engine/base/UniqueRandom.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasSystem.h"
#include "modes/arena/pvp/PvpArenaHandler.h"
#include "modes/roleplay/plots/UserAndPlots.h"
#include "online/lobby/Configuration.h"
#include "online/lobby/MultiplayerLobbyManager.h"
#include "online/lobby/MultiplayerLobbyMapSelector.h"
#include "online/lobby/MultiplayerLobbyNetworkPlayer.h"
#include "online/lobby/MultiplayerLobbyPlayerPreview.h"
#include "online/lobby/MultiplayerLobbyPlayerPropertyUtility.h"
#include "online/lobby/MultiplayerLobbyPresentation.h"
#include "online/session/AskBeforeLeaving.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "room_server/Doorbell.h"
#include "room_server/LocalServerSearch.h"
#include "support/MakersServer.h"
#include "support/TestRoom.h"

namespace game {
namespace {

using namespace TarnwickOnline;
using testing::ElementsAre;

// Players who stand in the lobby's scene, each with his own game.
class Lobby : public TestRoom {
public:
    explicit Lobby(int players, room_server::Settings settings = {}) : TestRoom(0, std::move(settings)) {
        for (int player = 0; player < players; ++player) Come();
        RunSeconds(1);
    }
    int Come() {
        const int player = AddPlayer();
        auto as = As(player);
        UniqueRandom().SetSeed(uint64_t(player) + 1);
        PellionCOnline::Saves::Saves::Current().Nickname = std::string("Ann Ben Cem Dan Eve Fay").substr(player * 4, 3);
        SetUpCollisionLayers();
        GameObject::Create("NetCore").AddComponent<NetCore>();
        GetScenes().LoadNow("Lobby");
        return player;
    }

    // --- What players do ---
    using Manager = MultiplayerLobbyManager;
    void Do(int player, void (Manager::*act)(), double seconds = 1) {
        {
            auto as = As(player);
            (Manager::Instance()->*act)();
        }
        RunSeconds(seconds);
    }
    std::string Create(int player) {
        Do(player, &Manager::CreateRoom);
        return Code(player);
    }
    void Type(int player, const std::string& code, double seconds = 1) {
        Do(player, &Manager::JoinRoom, 0);
        {
            auto as = As(player);
            Manager::Instance()->SetJoinCodeInput(code);
        }
        Do(player, &Manager::ConnectToRoomByCode, seconds);
    }
    void Play(int player, const std::string& map, double seconds = 1) {
        {
            auto as = As(player);
            Manager::Instance()->JoinPublicRoom({.MapId = map});
        }
        RunSeconds(seconds);
    }

    // The player has a copy of the other one's data folder, and so the same id.
    void CopyFolder(int from, int to) {
        const std::string id = [&] {
            auto as = As(from);
            return Platform().device.id;
        }();
        auto as = As(to);
        Platform().device.id = id;
    }

    // --- What players see ---
    std::string Code(int player) {
        auto as = As(player);
        return Manager::Instance()->_inviteCodeText->GetText();
    }
    // Where the player is: a window of the lobby, or else the name of the scene.
    std::string Place(int player) {
        auto as = As(player);
        if (!Manager::Instance()) return GetScenes().Active().Name();
        constexpr const char* windows[]{"start", "room", "keypad"};
        return windows[int(Manager::Instance()->CurrentWindow())];
    }
    // Closes the popup and returns its text; empty when there is no popup.
    std::string Problem(int player) {
        auto as = As(player);
        const auto* stage = Manager::Instance()->GetComponent<MultiplayerLobbyPresentation>();
        if (!stage->_wrongCodePopup->ActiveSelf()) return "";
        stage->_wrongCodePopupCloseButton->OnClick.Raise();
        return stage->_wrongCodePopupMessageText->GetText();
    }
    // Names of the players on the stage, in the order of their places. "Ann+" is ready.
    std::vector<std::string> Stage(int player) {
        auto as = As(player);
        std::map<int, std::string> found;
        for (auto* each : FindComponents<MultiplayerLobbyNetworkPlayer>()) {
            const Player& owner = *each->Owner();
            const int slot = Manager::Instance()->Slots().TryGetPlayerSlot(owner).value_or(-1);
            const Transform* place = Manager::Instance()->Slots().GetPlayerSpawnPoint(slot);
            EXPECT_LT((each->transform.Position() - place->Position()).Length(), 0.1f);
            found[slot] =
                each->_preview->_playerNameText->GetText() + (each->_preview->_readyCheckmark->ActiveSelf() ? "+" : "");
        }
        std::vector<std::string> names;
        for (auto& [slot, name] : found) names.push_back(name);
        return names;
    }
};

using Manager = MultiplayerLobbyManager;

TEST(Lobby, BeginsWithTheSameMapAlsoAfterAMatchOfAnotherMode) {
    Lobby room(1);
    {
        auto as = room.As(0);
        NetCore::LastSelectedRoom().Mode = GameMode::SquidGame;
        NetCore::LastSelectedRoom().MapName = "SquidGame";
        GetScenes().LoadNow("Lobby");
    }
    room.RunSeconds(1);
    room.Create(0);
    auto as = room.As(0);
    EXPECT_EQ(NetCore::LastSelectedRoom().MapName, "Flatgrass");
    EXPECT_TRUE(FindTapPoint("MapPreviewBorder_Flatgrass")) << "it is outside of the row's visible part";
}

TEST(Lobby, FriendsMeetByItsCodeAndPlayTheHostsMap) {
    Lobby room(3);
    const std::string code = room.Create(0);
    ASSERT_EQ(code.size(), 5u);
    EXPECT_EQ(room.Place(0), "room");
    room.Type(1, code);
    room.Type(2, code);
    {
        auto as = room.As(0);
        Manager::Instance()->_mapSelector->TrySelectMap("Hotel");
    }
    room.Do(1, &Manager::ToggleLocalPlayerReadyState);
    for (int player : {0, 1, 2}) {
        EXPECT_EQ(room.Place(player), "room");
        EXPECT_EQ(room.Code(player), code);
        EXPECT_THAT(room.Stage(player), ElementsAre("Ann", "Ben+", "Cem"));
        auto as = room.As(player);
        EXPECT_EQ(MultiplayerLobbyMapSelector::ResolveSelectedMapId(), "Hotel");
        if (player == 0) Realtime().Me().SetNickname("Anna");
    }
    room.Settle();
    EXPECT_EQ(room.Client(1).CurrentRoom()->Get<std::string>("HostName"), "Anna");
    room.Do(2, &Manager::ToggleLocalPlayerReadyState);
    room.Do(0, &Manager::ToggleLocalPlayerReadyState, 0.3);
    room.Do(1, &Manager::ToggleLocalPlayerReadyState, 1);  // Ben is not ready after all
    EXPECT_EQ(room.Place(0), "room");
    room.Do(1, &Manager::ToggleLocalPlayerReadyState, 4);
    for (int player : {0, 1, 2}) EXPECT_EQ(room.Place(player), "Hotel");

    const int late = room.Come();
    room.RunSeconds(1);
    room.Type(late, code, 4);
    EXPECT_EQ(room.Place(late), "Hotel");
    auto as = room.As(late);
    EXPECT_EQ(Realtime().CurrentRoom()->PlayerCount(), 4);
    EXPECT_TRUE(FindComponents<MultiplayerLobbyNetworkPlayer>(true).empty()) << "the stage's figures stayed there";
}

// Soccer and the city have their own rules. When another map is chosen, its rules count again.
TEST(Lobby, PlaysByTheRulesOfTheMapThatWasChosenLast) {
    Lobby room(2);
    const std::string code = room.Create(0);
    room.Type(1, code);
    const struct {
        const char* map;
        GameMode mode;
        int capacity;
    } cases[]{{"SoccerPlay", GameMode::Soccer, 10},
              {"Flatgrass", GameMode::KelvaryMod, 5},
              {"Rp_City", GameMode::RolePlay, 10},
              {"Hotel", GameMode::KelvaryMod, 5}};
    for (const auto& [map, mode, capacity] : cases) {
        {
            auto as = room.As(0);
            Manager::Instance()->_mapSelector->TrySelectMap(map);
        }
        room.RunSeconds(0.5);
        for (int player : {0, 1}) {
            auto as = room.As(player);
            EXPECT_EQ(NetCore::LastSelectedRoom().Mode, mode) << map << player;
            EXPECT_EQ(Realtime().CurrentRoom()->Capacity(), capacity) << map << player;
        }
    }
    for (int player : {0, 1}) room.Do(player, &Manager::ToggleLocalPlayerReadyState, 0);
    room.RunSeconds(5);
    for (int player : {0, 1}) {
        EXPECT_EQ(room.Place(player), "Hotel");
        auto as = room.As(player);
        EXPECT_EQ(NetCore::LastSelectedRoom().Mode, GameMode::KelvaryMod);
        EXPECT_EQ(Realtime().CurrentRoom()->Get<std::string>("GameMode"), "KelvaryMod");
    }
}

// All are ready, and the match is about to begin, when its host changes the map on a slow line.
TEST(Lobby, PlaysTogetherOnTheMapThatWasTappedLast) {
    for (const std::vector<std::string>& taps : {std::vector<std::string>{"Hotel"}, {"Hotel", "Flatgrass"}}) {
        Lobby room(3);
        const std::string code = room.Create(0);
        for (int player : {1, 2}) room.Type(player, code);
        for (int player : {1, 2, 0}) room.Do(player, &Manager::ToggleLocalPlayerReadyState, 0);
        room.SetLine(0, 0.4);
        room.Do(2, &Manager::Back, 0.3);  // the host hears of it just after he has tapped
        for (const std::string& map : taps) {
            auto as = room.As(0);
            Manager::Instance()->_mapSelector->TrySelectMap(map);
        }
        room.RunSeconds(6);
        for (int player : {0, 1}) EXPECT_EQ(room.Place(player), taps.back());
    }
}

// On a slow line the server hears of the host's map only after all are ready.
TEST(Lobby, PlaysOnTheHostsMapHoweverSlowHisLineIs) {
    for (const double delay : {0.4, 1.5}) {
        Lobby room(2);
        room.Type(1, room.Create(0));
        room.Do(1, &Manager::ToggleLocalPlayerReadyState);
        room.SetLine(0, delay);
        {
            auto as = room.As(0);
            Manager::Instance()->_mapSelector->TrySelectMap("Hotel");
        }
        room.Do(0, &Manager::ToggleLocalPlayerReadyState, 15);
        for (int player : {0, 1}) EXPECT_EQ(room.Place(player), "Hotel") << player << " after " << delay;
    }
}

// The host's game stands still for two seconds while the match begins, and his friend is there before him.
TEST(Lobby, ShowsTheHostHisFriendsAlsoIfHeComesLast) {
    Lobby room(2);
    room.Type(1, room.Create(0));
    for (int player : {1, 0}) room.Do(player, &Manager::ToggleLocalPlayerReadyState, 0);
    ASSERT_TRUE(room.RunUntil([&] { return room.Client(1).IsQueuePaused(); }));
    room.RunSeconds(1);
    for (int frame = 0; frame < 120; ++frame) {
        room[1].Step(1.0 / 60);
        room.Server().Step();
    }
    room[0].Step(2);
    room.RunSeconds(5);
    for (int player : {0, 1}) {
        auto as = room.As(player);
        EXPECT_EQ(FindComponents<NetPlayer>().size(), 2u) << player;
    }
}

// The stage has five places, and some maps are played by ten.
TEST(Lobby, NamesThosePlayersForWhomItsStageHasNoPlace) {
    Lobby room(6);
    const std::string code = room.Create(0);
    {
        auto as = room.As(0);
        Manager::Instance()->_mapSelector->TrySelectMap("SoccerPlay");
    }
    room.Settle();
    const auto others = [&](int player) {
        auto as = room.As(player);
        return GameObject::Find("Others")->GetComponent<Text>()->GetText();
    };
    for (int player : {1, 2, 3, 4}) room.Type(player, code);
    EXPECT_EQ(others(0), "");
    room.Type(5, code);
    for (int player : {0, 5}) {
        EXPECT_THAT(room.Stage(player), ElementsAre("Ann", "Ben", "Cem", "Dan", "Eve"));
        EXPECT_EQ(others(player), "Also here:\nFay");
        auto as = room.As(player);
        EXPECT_EQ(FindComponents<MultiplayerLobbyPlayerPreview>().size(), 5u) << "nobody stands in the host";
    }
    room.Do(5, &Manager::ToggleLocalPlayerReadyState);
    EXPECT_EQ(others(0), "Also here:\nFay ✔");
    room.Do(2, &Manager::Back);
    EXPECT_THAT(room.Stage(0), ElementsAre("Ann", "Ben", "Fay+", "Dan", "Eve"));
    EXPECT_EQ(others(0), "");
}

TEST(Lobby, SaysThatItConnectsUntilThereIsARoom) {
    Lobby room(0);
    room.Come();
    room.Step();
    const auto reads = [&] {
        auto as = room.As(0);
        std::string all;
        if (const auto* figure = FindComponent<MultiplayerLobbyPlayerPreview>())
            all = figure->_playerNameText->GetText();
        for (const char* part : {"Connecting", "ReadyButton"})
            if (GameObject::Find(part)) all += std::string(" ") + part;
        return all;
    };
    EXPECT_EQ(reads(), "Ann");
    room.RunSeconds(1);
    room.Client(0).Disconnect();
    room.Client(0).settings.server = "127.0.0.1:1";
    room.Settle();
    room.Do(0, &Manager::CreateRoom, 0.1);
    EXPECT_EQ(reads(), "Ann Connecting");
    room.Do(0, &Manager::Back);
    EXPECT_EQ(reads(), "Ann");
    room.Client(0).Disconnect();
    room.Client(0).settings.server = room.Address();
    room.Settle();
    room.Create(0);
    EXPECT_EQ(reads(), "Ann ReadyButton");

    // A long name takes two lines, in any language.
    auto as = room.As(0);
    auto& figure = *FindComponent<MultiplayerLobbyPlayerPreview>();
    for (const auto& [name, lines] : {std::pair("Иван Петр", "Иван Петр"),
                                      {"Ann of the Green Hill", "Ann of the\nGreen Hill"},
                                      {"Иван Иванович Петров", "Иван\nИванович Петров"}}) {
        figure.ApplyLobbyPlayerInfo(name, false);
        EXPECT_EQ(figure._playerNameText->GetText(), lines);
    }
}

TEST(Lobby, EndsWithItsHost) {
    for (const bool crashes : {false, true}) {
        Lobby room(3);
        const std::string code = room.Create(0);
        room.Type(1, code);
        room.Type(2, code);
        if (crashes) {
            room.Client(0).Disconnect();
            room.RunSeconds(1);
        } else {
            room.Do(0, &Manager::Back);
            EXPECT_EQ(room.Place(0), "start");
            EXPECT_EQ(room.Problem(0), "");
        }
        for (int player : {1, 2}) {
            EXPECT_EQ(room.Place(player), "start");
            EXPECT_EQ(room.Problem(player), "The host has left.");
            EXPECT_EQ(room.Code(player), "");
        }
        const std::string next = room.Create(1);
        room.Type(2, next);
        EXPECT_THAT(room.Stage(1), ElementsAre("Ben", "Cem"));
        room.Do(2, &Manager::Back);
        EXPECT_THAT(room.Stage(1), ElementsAre("Ben"));
    }
}

// The host may also leave while the match is being opened, when the others read no messages.
TEST(Lobby, ItsMatchEndsWithItsHostAndTheOthersReadWhy) {
    for (const double played : {1.0, 6.0}) {
        Lobby room(2);
        room.Type(1, room.Create(0));
        for (int player : {0, 1}) room.Do(player, &Manager::ToggleLocalPlayerReadyState, 0);
        room.RunSeconds(played);
        {
            auto as = room.As(0);
            AskBeforeLeaving([] { Realtime().Disconnect(); });
            room[0].Tap("KeyQuestionYes");
        }
        room.RunSeconds(8);
        EXPECT_EQ(room.Place(1), "MainMenu") << played;
        auto as = room.As(1);
        EXPECT_FALSE(NetCore::IsOnline());
        EXPECT_EQ(NetCore::Instance()->LastConnectionError, "The host has left.");
    }
}

// The host's game crashes, and he comes back. In the lobby he has to be back before the others have noticed; their
// match goes on without him.
TEST(Lobby, GoesOnWithAHostWhoComesBack) {
    for (const auto& [plays, isMissed] : {std::pair(false, false), {true, false}, {true, true}}) {
        SCOPED_TRACE(std::to_string(plays) + std::to_string(isMissed));
        Lobby room(2);
        const std::string code = room.Create(0);
        room.Type(1, code);
        for (int player : {0, 1})
            if (plays) room.Do(player, &Manager::ToggleLocalPlayerReadyState, 0);
        room.RunSeconds(8);
        const std::string place = room.Place(1);
        if (isMissed) room.Client(0).Disconnect();
        const int again = room.Come();
        room.CopyFolder(0, again);
        room.RunSeconds(1);
        ASSERT_TRUE(room.Client(1).InRoom());
        room.Type(again, code, 8);
        ASSERT_EQ(room.Client(1).CurrentRoom()->PlayerCount(), isMissed ? 2 : 3);
        room.Client(0).Disconnect();  // only now the old connection ends
        room.RunSeconds(3);
        EXPECT_EQ(room.Place(1), place);
        EXPECT_EQ(room.Place(again), place);
        if (!plays) {
            EXPECT_TRUE(room.Client(again).IsHost()) << "somebody else chooses the map";
            EXPECT_EQ(room.Stage(1).size(), 2u);
        }

        for (const char* button : {plays ? "MenuButton" : "LobbyBackButton", "KeyQuestionYes"}) {
            {
                auto as = room.As(again);
                room[again].Tap(button);
            }
            room.RunSeconds(3);
        }
        EXPECT_EQ(room.Place(1), plays ? "MainMenu" : "start");
    }
}

// The host's press would end the room for his friends, so he is asked first. A guest is not asked, as he ends nothing,
// even if he has copied the host's data folder.
TEST(Lobby, ItsHostIsAskedBeforeHeEndsItForAll) {
    struct Case {
        const char *map, *button;  // no map: the players are still in the lobby
        bool isDead = false;
    };
    for (const Case& each : {Case{"", "LobbyBackButton"}, Case{"Flatgrass", "MenuButton"},
                             Case{"Flatgrass", "ArenaOfferPlayButton", true}, Case{"Rp_City", "RoleBackButton"}}) {
        SCOPED_TRACE(each.button);
        const bool plays = *each.map;
        Lobby room(2);
        room.CopyFolder(0, room.Come());
        room.RunSeconds(1);
        if (plays) {
            auto as = room.As(0);
            Manager::Instance()->_mapSelector->TrySelectMap(each.map);
        }
        const std::string code = room.Create(0);
        for (int player : {1, 2}) room.Type(player, code);
        for (int player : {0, 1, 2})
            if (plays) room.Do(player, &Manager::ToggleLocalPlayerReadyState, 0);
        const auto canLeave = [&](int player) {
            auto as = room.As(player);
            return bool(FindTapPoint(each.isDead ? "MenuButton" : each.button));
        };
        ASSERT_TRUE(room.RunUntil([&] { return canLeave(0) && canLeave(1) && canLeave(2); }, 60));
        room.RunSeconds(1);
        if (each.isDead) {
            for (int player : {0, 2}) {
                auto as = room.As(player);
                GameObject::Create("PvpArena").AddComponent<PvpArenaHandler>();
            }
            for (int player : {0, 2})  // a player can't die in the first seconds of his life
                EXPECT_TRUE(room.RunUntil([&] {
                    auto as = room.As(player);
                    return NetPlayer::Instance()->GetComponent<bl_PlayerHealthManager>()->Suicide();
                }));
            room.RunSeconds(4);
        }
        const auto press = [&](int player, const char* button) {
            {
                auto as = room.As(player);
                room[player].Tap(button);
            }
            room.RunSeconds(3);
        };
        const auto isThere = [&](int player) { return room.Client(player).InRoom(); };
        press(2, each.button);
        EXPECT_FALSE(isThere(2)) << "a guest";
        press(0, each.button);
        press(0, "KeyQuestionNo");
        EXPECT_TRUE(isThere(0) && isThere(1));
        press(0, each.button);
        EXPECT_TRUE(isThere(0) && isThere(1));
        press(0, "KeyQuestionYes");
        room.RunSeconds(6);
        EXPECT_FALSE(isThere(0));
        EXPECT_FALSE(isThere(1));
        auto as = room.As(1);
        EXPECT_EQ(plays ? NetCore::Instance()->LastConnectionError : room.Problem(1), "The host has left.");
    }
    // A host is not asked when he is alone, or in a public room.
    Lobby alone(1);
    alone.Create(0);
    alone[0].Tap("LobbyBackButton");
    alone.RunSeconds(1);
    EXPECT_EQ(alone.Place(0), "start");
    Lobby open(2);
    for (int player : {0, 1}) open.Play(player, "Flatgrass", 8);
    ASSERT_EQ(open.Client(0).CurrentRoom()->PlayerCount(), 2);
    auto as = open.As(0);
    open[0].Tap("MenuButton");
    open.RunSeconds(2);
    EXPECT_FALSE(open.Client(0).InRoom());
    EXPECT_TRUE(open.Client(1).InRoom());
}

TEST(Lobby, BeginsItsMatchWhateverItsHostIsAsked) {
    Lobby room(2);
    room.Type(1, room.Create(0));
    room.Do(0, &Manager::ToggleLocalPlayerReadyState);
    const auto isAsked = [&] {
        auto as = room.As(0);
        return FindTapPoint("KeyQuestionYes").has_value();
    };
    {
        auto as = room.As(0);
        room[0].Tap("LobbyBackButton");
    }
    room.RunSeconds(0.5);
    ASSERT_TRUE(isAsked());
    room.Do(1, &Manager::ToggleLocalPlayerReadyState, 0);
    EXPECT_TRUE(room.RunUntil([&] { return !isAsked(); }));
    EXPECT_EQ(room.Place(0), "room") << "the match is still being loaded";
    EXPECT_TRUE(room.RunUntil(
        [&] {
            auto as = room.As(0);
            return NetPlayer::Instance() && FindTapPoint("MenuButton");
        },
        15));
}

TEST(Lobby, ItsCodeCanBeTypedOnTheNumericKeypad) {
    Lobby room(2);
    const std::string code = room.Create(0);
    room.Do(1, &Manager::JoinRoom);
    auto as = room.As(1);
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    std::vector<Key> keys;
    for (const char digit : code) keys.push_back(Key(int(Key::Numpad0) + digit - '0'));
    keys.push_back(Key::NumpadEnter);
    for (const Key key : keys) {
        Input().Press(key);
        room.RunSeconds(0.05);
        Input().Release(key);
        room.RunSeconds(0.05);
    }
    room.RunSeconds(1);
    EXPECT_EQ(room.Place(1), "room");
}

// Otherwise a Yes would lead from the start window into the main menu.
TEST(Lobby, AsksItsHostNothingMoreOnceHisConnectionIsLost) {
    Lobby room(2);
    room.Type(1, room.Create(0));
    {
        auto as = room.As(0);
        room[0].Tap("LobbyBackButton");
    }
    room.RunSeconds(0.5);
    const auto isAsked = [&] {
        auto as = room.As(0);
        return FindTapPoint("KeyQuestionYes").has_value();
    };
    ASSERT_TRUE(isAsked());
    room.Client(0).Disconnect();
    room.RunSeconds(1);
    EXPECT_EQ(room.Place(0), "start");
    EXPECT_FALSE(isAsked());
}

TEST(Lobby, SaysWhatWentWrongAndTheNextTapWorks) {
    Lobby room(3);
    const std::string code = room.Create(0);
    room.Client(0).CurrentRoom()->SetCapacity(1);
    room.Settle();
    const struct {
        std::string code;
        const char* problem;
    } cases[]{{"12", "Wrong code!\nTry again"},
              {"99999", "Wrong code!\nTry again"},
              {"05881", "Wrong code!\nTry again"},  // of another region, where there is no such lobby
              {code, "This room is full."}};
    for (const auto& [typed, problem] : cases) {
        room.Type(1, typed);
        EXPECT_EQ(room.Place(1), "keypad");
        EXPECT_EQ(room.Problem(1), problem) << typed;
    }
    room.Client(0).CurrentRoom()->SetCapacity(5);
    room.Settle();
    room.Type(1, code);
    EXPECT_EQ(room.Place(1), "room");

    // A player who goes back before the answer arrives enters no room. One who taps twice opens only one room.
    room.Type(2, code, 0);
    room.Do(2, &Manager::Back, 0);
    room.Do(2, &Manager::CreateRoom, 0);
    room.Do(2, &Manager::CreateRoom, 1);
    EXPECT_EQ(room.Place(2), "room");
    EXPECT_NE(room.Code(2), code);
    EXPECT_EQ(room.Client(0).CurrentRoom()->PlayerCount(), 2);
    room.Do(2, &Manager::Back);
    room.Type(2, code, 0);
    room.Do(2, &Manager::Back, 0);
    room.Do(2, &Manager::Back, 2);
    EXPECT_EQ(room.Place(2), "MainMenu");
    EXPECT_FALSE(room.Client(2).InRoom());
    {
        auto as = room.As(2);
        EXPECT_FALSE(NetCore::IsOnline());
    }

    room.Server().Stop();
    for (int frame = 0; frame < 20; ++frame)
        for (int player : {0, 1, 2}) room[player].Step(0.02);
    for (int player : {0, 1}) {
        EXPECT_EQ(room.Place(player), "start");
        EXPECT_NE(room.Problem(player), "");
    }
    room.Server().Open();
    for (int player : {0, 1}) {  // as the clients have begun to look for the server at its old address
        room.Client(player).Disconnect();
        room.Client(player).settings.server = room.Address();
    }
    room.Settle();
    const std::string next = room.Create(1);
    room.Type(0, next);
    EXPECT_THAT(room.Stage(0), ElementsAre("Ben", "Ann"));
}

TEST(Lobby, FollowsACodeIntoItsRegion) {
    room_server::Settings settings;
    settings.region = "us";
    settings.otherRegions = {{"eu", "", -1}, {"jp", "127.0.0.1:0", -1}};
    Lobby room(2, settings);
    {
        auto as = room.As(0);
        Preferences().SetText("CurrentRegion", "eu");
        NetCore::Instance()->SwitchRegion("eu");
    }
    room.RunSeconds(1);
    const std::string code = room.Create(0);
    room.Type(1, code, 2);
    EXPECT_EQ(room.Place(1), "room");
    auto as = room.As(1);
    EXPECT_EQ(Preferences().GetText("CurrentRegion"), "eu");
    room.Do(1, &Manager::Back);
    room.Type(1, "60000", 20);  // a code of the region Japan
    EXPECT_EQ(room.Problem(1), "That region is out of reach.");
    EXPECT_EQ(Preferences().GetText("CurrentRegion"), "eu");
    EXPECT_EQ(Realtime().CurrentRegion(), "eu");
    room.Type(1, code, 2);
    EXPECT_EQ(room.Place(1), "room");
}

// When two games of a household start at the same moment, each of them may start a server.
TEST(Lobby, FindsACodeOnAnyServerOfTheHouse) {
    using namespace room_server;
    LocalServerSearch::onlyThisMachine = true;
    Doorbell::port = uint16_t(10000 + getpid() % 20000);  // not that of another copy of this test
    double time = 0;
    Settings settings;
    settings.address = "127.0.0.1";
    settings.port = 0;
    settings.threads = 1;
    settings.clock = [&time] { return time; };
    RoomServer older(settings);
    older.Open();
    Doorbell first(older.Port(), true);
    Lobby room(1);  // takes a while, so that the search can tell which server is older
    Doorbell second(room.Server().Port(), true);
    const auto run = [&](double seconds) {
        for (const double end = time + seconds; time < end; time += 1.0 / 60) {
            first.Answer();
            second.Answer();
            older.Step();
            room.Step();
        }
    };
    const std::string code = room.Create(0);
    const int guest = room.Come();
    room.Client(guest).settings.server = "";
    run(2);
    EXPECT_EQ(room.Client(guest).settings.server, "127.0.0.1:" + std::to_string(older.Port()));
    room.Type(guest, "05999", 0);
    run(6);
    EXPECT_EQ(room.Problem(guest), "Wrong code!\nTry again");
    EXPECT_EQ(room.Client(guest).settings.server, "127.0.0.1:" + std::to_string(older.Port()));
    room.Type(guest, code, 0);
    run(5);
    EXPECT_EQ(room.Place(guest), "room");
    EXPECT_THAT(room.Stage(0), ElementsAre("Ann", "Ben"));
}

TEST(Lobby, GuestsStartEndAndChangeNothing) {
    Lobby room(3);
    const std::string code = room.Create(0);
    room.Type(1, code);
    room.Type(2, code);
    RealtimeClient& guest = room.Client(1);
    for (const uint8_t event : {121, 122, 123}) guest.RaiseEvent(event, "Flatgrass");
    for (const char* key : {"GameStarted", "MapName", "HostUserId", "IsPrivate", "GameMode", "rLn", "InviteCode"})
        guest.CurrentRoom()->Set(key, "true");
    guest.CurrentRoom()->Find(3)->Set("LobbyReady", true);
    guest.DestroyObjectsOf(1);
    room.RunSeconds(3);
    for (int player : {0, 2}) {
        EXPECT_EQ(room.Place(player), "room");
        EXPECT_THAT(room.Stage(player), ElementsAre("Ann", "Ben", "Cem"));
    }
    // The host can't make the lobby public either.
    room.Client(0).CurrentRoom()->SetVisible(true);
    room.Client(0).CurrentRoom()->Set("IsPrivate", false);
    room.RunSeconds(0.5);
    {
        auto as = room.As(1);
        Manager::Instance()->SetRoomPublic(true);
    }
    room.RunSeconds(0.5);
    EXPECT_TRUE(room.Client(0).CurrentRoom()->IsVisible()) << "a guest has no say";
    {
        auto as = room.As(0);
        Manager::Instance()->SetRoomPublic(true);
    }
    room.RunSeconds(0.5);
    EXPECT_FALSE(room.Client(2).CurrentRoom()->IsVisible());
    EXPECT_TRUE(room.Client(2).CurrentRoom()->Get<bool>("IsPrivate"));
    // A host who names a scene that is no map for rooms plays there alone.
    room.Client(0).CurrentRoom()->Set("MapName", "MainMenu");
    room.Client(0).RaiseEvent(121, "MainMenu");
    room.RunSeconds(1);
    EXPECT_EQ(room.Place(2), "start");
    EXPECT_EQ(room.Problem(2), "This game does not have the map of that room.");
}

TEST(PublicMaps, LeadWithOneTapIntoTheFullestRoomThatHasAPlace) {
    Lobby room(5);
    room.Play(0, "Flatgrass", 4);
    room.Play(1, "Flatgrass", 4);
    EXPECT_EQ(room.Place(0), "Flatgrass");
    EXPECT_EQ(room.Place(1), "Flatgrass");
    EXPECT_EQ(room.Client(1).CurrentRoom()->PlayerCount(), 2);
    {
        auto as = room.As(0);
        Realtime().CurrentRoom()->SetCapacity(2);
        Realtime().CurrentRoom()->Set("GameMode", "BuildBattle");
    }
    // Rooms that are full or have a password are passed over.
    room.Client(2).CreateRoom({.name = "secret", .properties = {{"MapName", "Flatgrass"}}, .password = "sesame"});
    room.RunSeconds(2);
    room.Play(3, "Flatgrass", 4);
    EXPECT_EQ(room.Client(3).CurrentRoom()->PlayerCount(), 1);
    room.Client(3).LeaveRoom();
    {
        auto as = room.As(0);
        Realtime().CurrentRoom()->SetCapacity(6);
    }
    room.RunSeconds(2);
    {
        auto as = room.As(4);
        EXPECT_EQ(Manager::Instance()->PublicMaps().front().PlayerCount, 3);
    }
    room.Play(4, "Flatgrass", 4);
    EXPECT_EQ(room.Client(4).CurrentRoom()->PlayerCount(), 3);
    auto as = room.As(4);
    EXPECT_EQ(NetCore::LastSelectedRoom().Mode, GameMode::BuildBattle) << "what is played there counts";
}

// None of them finds a room of the others in his list yet.
TEST(PublicMaps, BringFriendsTogetherWhoTapAtTheSameMoment) {
    for (const double between : {0.0, 0.1, 0.3}) {
        SCOPED_TRACE(between);
        Lobby room(4);
        room.SetLine(1, 0.1);
        room.RunSeconds(1);
        for (const int player : {0, 1, 2}) room.Play(player, "Flatgrass", between);
        room.Play(3, "Hotel", 6);
        for (const int player : {0, 1, 2}) EXPECT_EQ(room.Place(player), "Flatgrass");
        ASSERT_TRUE(room.Client(0).InRoom() && room.Client(3).InRoom());
        EXPECT_EQ(room.Client(0).CurrentRoom()->PlayerCount(), 3);
        EXPECT_EQ(room.Client(3).CurrentRoom()->PlayerCount(), 1);
    }
}

// The first player's game ends on its way into the new room, or he leaves while his friend is on the way there.
TEST(PublicMaps, OpenThoughTheFriendWhoTappedFirstIsGone) {
    for (const bool arrives : {false, true}) {
        SCOPED_TRACE(arrives);
        Lobby room(2);
        const auto isAt = [&](int player, ClientState state) {
            return room.RunUntil([&] { return room.Client(player).State() == state; });
        };
        room.Play(0, "Flatgrass", 0);
        ASSERT_TRUE(isAt(0, arrives ? ClientState::InRoom : ClientState::EnteringRoom));
        if (!arrives) room.SetLine(0, 1000);
        room.Play(1, "Flatgrass", 0);
        if (arrives) {
            ASSERT_TRUE(isAt(1, ClientState::EnteringRoom));
            room.Client(0).LeaveRoom();
            room.Client(0).SendNow();
        }
        room.RunSeconds(8);
        EXPECT_EQ(room.Place(1), "Flatgrass");
    }
}

// Each of them holds up the next one until the server gives him up.
TEST(PublicMaps, KeepNobodyWaitingForAllWhoNeverArrive) {
    constexpr int last = 5;
    Lobby room(last + 1);
    for (int player = 0; player < last; ++player) room.Play(player, "Flatgrass", 0);
    ASSERT_TRUE(room.RunUntil([&] { return room.Client(0).State() == ClientState::EnteringRoom; }));
    for (int player = 0; player < last; ++player) room.SetLine(player, 1000);
    room.Play(last, "Flatgrass", 5);
    EXPECT_TRUE(room.Client(last).InRoom());
}

TEST(PublicMaps, LeadIntoTheNextMatchToo) {
    Lobby room(1);
    for (int match = 0; match < 2; ++match) {
        room.Play(0, "Flatgrass", 4);
        EXPECT_EQ(room.Place(0), "Flatgrass") << match;
        {
            auto as = room.As(0);
            NetCore::Instance()->ExitOnlineSessionToMainMenu();
        }
        room.RunSeconds(4);
        EXPECT_EQ(room.Place(0), "MainMenu");
        {
            auto as = room.As(0);
            GetScenes().LoadNow("Lobby");
        }
        room.RunSeconds(1);
    }
}

// --- The role-play city ---

// Players on their way to the city, each with the plot that the maker's servers keep for him; -1: none.
class City : public Lobby {
public:
    explicit City(const std::vector<int>& plots) : Lobby(0) {
        int saved = 0;
        for (const int plot : plots) {
            const int player = Come();
            auto as = As(player);
            Platform().device.id = "device " + std::to_string(player);
            makers.Introduce();
            if (plot >= 0) VeltroServer::SetPlotData(plot, "", [&](auto) { ++saved; });
        }
        EXPECT_TRUE(
            RunUntil([&] { return saved == std::ranges::count_if(plots, [](int plot) { return plot >= 0; }); }, 100));
    }

private:
    MakersServer makers;
};

TEST(RolePlayLobby, PlaysWithoutThoseWhosePlotIsTaken) {
    City room({5, 7, 5, -1});
    {
        auto as = room.As(0);
        Manager::Instance()->_mapSelector->TrySelectMap("Rp_City");
    }
    const std::string code = room.Create(0);
    for (int player : {1, 2, 3}) room.Type(player, code);
    for (int player : {0, 1, 2, 3}) room.Do(player, &Manager::ToggleLocalPlayerReadyState, 0);
    EXPECT_TRUE(room.RunUntil([&] { return room.Place(0) == "Rp_City" && room.Place(3) == "Rp_City"; }, 100));
    EXPECT_EQ(room.Place(1), "Rp_City");
    EXPECT_EQ(room.Place(2), "keypad");
    EXPECT_EQ(room.Problem(2), "Two players having the same plot is not allowed!");
    room.RunSeconds(3);  // messages wait until the map is loaded
    const auto areasNow = [&] { return room.Client(3).CurrentRoom()->Get<std::string>("OccupiedPlotAreas"); };
    const std::string areas = areasNow();
    EXPECT_THAT(areas, testing::AllOf(testing::HasSubstr("[5]"), testing::HasSubstr("[7]")));
    EXPECT_EQ(UserAndPlots::Read(areas).size(), 2u) << "somebody is listed who had to leave";
    EXPECT_THAT(areas, testing::Not(testing::HasSubstr("device"))) << "their ids open their records at the maker's";
    // The code still leads into the match, but the plot stays that of the first owner.
    room.Type(2, code, 6);
    EXPECT_EQ(room.Place(2), "Rp_City");
    EXPECT_EQ(areasNow(), areas);
}

// The host taps the city as the last thing before the match, and his line is slow.
TEST(RolePlayLobby, LooksUpThePlotsAlsoForACityThatWasJustChosen) {
    City room({5, 5});
    room.Type(1, room.Create(0));
    room.Do(1, &Manager::ToggleLocalPlayerReadyState);
    room.SetLine(0, 0.4);
    {
        auto as = room.As(0);
        Manager::Instance()->_mapSelector->TrySelectMap("Rp_City");
    }
    room.Do(0, &Manager::ToggleLocalPlayerReadyState, 0);
    EXPECT_TRUE(room.RunUntil([&] { return room.Place(0) == "Rp_City"; }, 100));
    EXPECT_EQ(room.Problem(1), "Two players having the same plot is not allowed!");
}

// Nobody has to leave because of a plot when the host changes the map while the plots are being looked up.
TEST(RolePlayLobby, PlaysTogetherOnAnotherMapAfterAll) {
    City room({5, 5});
    const auto choose = [&](const char* map) {
        auto as = room.As(0);
        Manager::Instance()->_mapSelector->TrySelectMap(map);
    };
    choose("Rp_City");
    room.Type(1, room.Create(0));
    room.SetLine(0, 0.2);
    for (int player : {0, 1}) room.Do(player, &Manager::ToggleLocalPlayerReadyState, 0);
    room.RunSeconds(0.9);  // the host's question after the plot has just reached the other player
    choose("Hotel");
    room.RunSeconds(5);
    for (int player : {0, 1}) EXPECT_EQ(room.Place(player), "Hotel");
}

TEST(RolePlayLobby, FindsEverybodyAPublicCityWhereHisPlotIsFree) {
    for (const bool atOnce : {false, true}) {
        SCOPED_TRACE(atOnce);
        City room({5, 5, 7});
        for (int player : {0, 1, 2}) {
            room.Play(player, "Rp_City", 0);
            if (atOnce) continue;
            EXPECT_TRUE(room.RunUntil([&] { return room.Place(player) == "Rp_City"; }, 100));
            room.RunSeconds(1);
        }
        for (int player : {0, 1, 2}) ASSERT_TRUE(room.RunUntil([&] { return room.Place(player) == "Rp_City"; }, 100));
        EXPECT_NE(room.Client(0).CurrentRoom()->Name(), room.Client(1).CurrentRoom()->Name());
        EXPECT_EQ(room.Client(2).CurrentRoom()->PlayerCount(), 2);
    }
}

TEST(RolePlayLobby, OpensAfterADoubleTap) {
    City room({7});
    for (int tap = 0; tap < 2; ++tap) room.Play(0, "Rp_City", 0.1f);
    EXPECT_TRUE(room.RunUntil([&] { return room.Place(0) == "Rp_City"; }, 100));
}

}  // namespace
}  // namespace game
