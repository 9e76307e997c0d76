#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "economy/skins/PlayerSkinManager.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/ui/Widgets.h"
#include "online/lobby/MultiplayerLobbyAdaptiveGridLayout.h"
#include "online/lobby/MultiplayerLobbyMapSelector.h"
#include "online/lobby/MultiplayerLobbyPresentation.h"
#include "online/lobby/MultiplayerLobbyPublicRoomItemView.h"
#include "online/lobby/MultiplayerLobbySceneUi.h"
#include "online/lobby/MultiplayerLobbySkinSelectionUtility.h"
#include "online/session/NetCore.h"
#include "support/TestRoom.h"

namespace game {
namespace {

using namespace TarnwickOnline;
using testing::ElementsAre;

TEST(LobbyCamera, GlidesFromWindowToWindowInAnArc) {
    TestWorld world;
    const auto put = [](const char* name, Vector3 place, float yaw) -> Transform& {
        Transform& view = GameObject::Create(name).GetTransform();
        view.SetPose(place, Quaternion::Euler(0, yaw, 0));
        return view;
    };
    Transform& eyes = put("Camera", {9, 9, 9}, 0);
    auto& stage = GameObject::Create("Stage").AddComponent<MultiplayerLobbyPresentation>();
    stage._lobbyCamera = eyes.gameObject.AddComponent<Camera>();
    stage._lobbyViewTransform = put("Lobby", {0, 1, 0}, 0);
    stage._roomViewTransform = put("Room", {4, 1, 0}, 90);
    stage.ApplyWindow(LobbyWindowType::Start);
    EXPECT_EQ(eyes.Position(), Vector3(0, 1, 0)) << "the first view is there at once";
    stage.ApplyWindow(LobbyWindowType::JoinRoom);
    stage.ApplyWindow(LobbyWindowType::Room);
    world.RunSeconds(0.3);
    EXPECT_NEAR(eyes.Position().x, 2, 0.2f);
    EXPECT_NEAR(eyes.Position().y, 1.5f, 0.02f);
    world.RunSeconds(0.35);
    EXPECT_EQ(eyes.Position(), Vector3(4, 1, 0));
    EXPECT_NEAR(Quaternion::Angle(eyes.Rotation(), Quaternion::Euler(0, 90, 0)), 0, 0.01f);
    stage._lobbyCameraAnimationDuration = 0;
    stage.ApplyWindow(LobbyWindowType::Start);
    EXPECT_EQ(eyes.Position(), Vector3(0, 1, 0));
}

TEST(LobbyCamera, TurnsToWhatTheNewSkinOfThePlayerIsWorthSeeingFor) {
    TestWorld world;
    const auto put = [](Vector3 place) -> Transform& {
        Transform& view = GameObject::Create("View").GetTransform();
        view.SetPosition(place);
        return view;
    };
    using Category = SkinsSelectionConfig::SkinCategoryTypes;
    PlayerSkinManager::ChangeSkin(Category::Skins, 2);
    Realtime().Me().Set("LobbySkin_0", 3);  // what he wore on his last visit
    Transform& eyes = put({});
    auto& stage = GameObject::Create("Stage").AddComponent<MultiplayerLobbyPresentation>();
    stage._lobbyCamera = eyes.gameObject.AddComponent<Camera>();
    stage._lobbyViewTransform = put({0, 1, 0});
    stage._roomViewTransform = put({4, 1, 0});
    stage._skinCameraViews = {{3, put({0, 1, 7})}};
    stage._lobbyCameraAnimationDuration = 0;
    stage.ApplyWindow(LobbyWindowType::Start);
    EXPECT_EQ(eyes.Position(), Vector3(0, 1, 0));
    PlayerSkinManager::ChangeSkin(Category::Weapon, 3);
    EXPECT_EQ(eyes.Position(), Vector3(0, 1, 0));
    PlayerSkinManager::ChangeSkin(Category::Skins, 3);
    EXPECT_EQ(eyes.Position(), Vector3(0, 1, 7));
    stage.ApplyWindow(LobbyWindowType::Room);
    EXPECT_EQ(eyes.Position(), Vector3(4, 1, 0)) << "there he is not alone";
    stage._applySkinCameraViewsInRoom = true;
    stage.ApplyWindow(LobbyWindowType::Room);
    EXPECT_EQ(eyes.Position(), Vector3(0, 1, 7));
}

TEST(LobbyGrid, KeepsItsCardsReadableOnEveryScreen) {
    TestWorld world;
    auto& rect = Widgets::Place(CreateCanvas("Screen").gameObject, "Grid");
    rect.SetSizeDelta({320, 320});
    auto& grid = rect.gameObject.AddComponent<GridLayout>();
    grid.cellSize = {100, 80};
    grid.spacing = 10;
    for (int i = 0; i < 6; ++i) Widgets::Place(rect.gameObject, "Card");
    auto& layout = rect.gameObject.AddComponent<MultiplayerLobbyAdaptiveGridLayout>();
    world.RunFrames(2);
    EXPECT_EQ(grid.cellSize, Vector2(100, 80)) << "two columns of three";
    Widgets::Place(rect.gameObject, "Seventh");  // the seventh card needs three columns, which take all of the width
    rect.SetSizeDelta({160, 320});
    world.RunFrames(2);
    EXPECT_EQ(grid.cellSize, Vector2(50, 80));
    EXPECT_EQ(grid.spacing, 5);
    rect.SetSizeDelta({640, 640});
    world.RunFrames(2);
    EXPECT_EQ(grid.cellSize, Vector2(200, 160));
    layout._allowUpscale = false;
    rect.SetSizeDelta({900, 900});
    world.RunFrames(2);
    EXPECT_EQ(grid.cellSize, Vector2(100, 80));
    rect.SetSizeDelta({4, 4});
    world.RunFrames(2);
    EXPECT_EQ(grid.cellSize, Vector2(10, 8)) << "they do not vanish";
}

TEST(LobbySkins, AreThoseThatThePlayerHasChosen) {
    TestWorld world;
    using Skins = MultiplayerLobbySkinSelectionUtility;
    const auto numbers = [](const char* file) {
        if (file) Files::Write(SkinsSelectionConfig::SkinsSettingsFilePath(), file);
        std::vector<int> found;
        const ValueTable table = Skins::BuildSavedSkinProperties();
        for (int i = 0; i < 4; ++i) found.push_back(table.Get<int>("LobbySkin_" + std::to_string(i), -1));
        return found;
    };
    EXPECT_THAT(numbers(nullptr), ElementsAre(0, 0, 0, 0));
    EXPECT_THAT(numbers(R"([{"categoryType": 1, "selectedSkinNumber": 4}])"), ElementsAre(0, 4, 0, 0));
    EXPECT_THAT(numbers("no JSON"), ElementsAre(0, 0, 0, 0));
    using Category = SkinsSelectionConfig::SkinCategoryTypes;
    const ValueTable odd{{"LobbySkin_1", "4"}, {"LobbySkin_2", int64_t(7)}};
    EXPECT_FALSE(Skins::TryGetSavedSkinNumber(odd, Category::Weapon));
    EXPECT_EQ(Skins::TryGetSavedSkinNumber(odd, Category::Physgun), 7);
}

// Two players in a room, each with his row of maps.
class MapRow : public TestRoom {
public:
    MapRow() : TestRoom(2) {
        for (int player : {0, 1}) {
            auto as = As(player);
            NetCore::LastSelectedRoom().Mode = GameMode::KelvaryMod;
            GameObject& row = Widgets::Place(CreateCanvas("Lobby").gameObject, "Row").gameObject;
            auto& selector = row.Parent()->AddComponent<MultiplayerLobbyMapSelector>([&](auto& made) {
                made._mapListRoot = row;
                made._contentRoot = row.GetTransform();
                made._itemPrefab = Resources().Load<GameObject>("Lobby/MapItem");
            });
            selectors.emplace_back(selector);
        }
    }
    void Tap(int player, const std::string& map) {
        {
            auto as = As(player);
            Item(player, map).OnClick();
        }
        Settle();
    }
    MultiplayerLobbyMapSelectionItemView& Item(int player, const std::string& map) {
        auto as = As(player);
        return *GameObject::Find("MapPreviewBorder_" + map)->GetComponent<MultiplayerLobbyMapSelectionItemView>();
    }
    // The map that is marked in the player's row, and with which the match would begin.
    std::string Chosen(int player) {
        auto as = As(player);
        for (const MapInfoPreset& map : Configuration::Data().Maps)
            if (Item(player, map.Id)._borderImage->Enabled() && NetCore::LastSelectedRoom().MapName == map.Id)
                return map.Id;
        return "";
    }
    std::vector<Ref<MultiplayerLobbyMapSelector>> selectors;
};

TEST(LobbyMaps, AreChosenByTheHostAndSeenByAll) {
    MapRow room;
    room.RunSeconds(0.1);
    EXPECT_EQ(room.Chosen(0), "Flatgrass");
    room.Tap(0, "School");
    EXPECT_EQ(room.Chosen(0), "School") << "before there is a room";
    room.Join({.name = "room", .capacity = 5, .properties = {{"MapName", "Atlantis"}, {"IsPrivate", "true"}}});
    room.Settle();
    EXPECT_EQ(room.Client(1).CurrentRoom()->Get<std::string>("MapName"), "Flatgrass") << "nobody has Atlantis";
    room.Tap(0, "BigCity");
    room.Tap(1, "Hotel");
    for (int player : {0, 1}) {
        EXPECT_EQ(room.Chosen(player), "BigCity");
        auto as = room.As(player);
        EXPECT_EQ(room.Item(player, "Hotel")._previewEffect->ActiveSelf(), player == 1);
        EXPECT_EQ(room.Item(player, "Hotel")._button->Interactable(), player == 0);
        const ServerRoomInfo& record = NetCore::LastSelectedRoom();
        EXPECT_EQ(record.Name, "room");
        EXPECT_EQ(record.MaxUsersCount, 5);
        EXPECT_TRUE(record.IsPrivate);
    }
    for (const char* key : {"MapName", "rLn", "rCsn"})
        EXPECT_EQ(room.Client(1).CurrentRoom()->Get<std::string>(key), "BigCity");
}

TEST(LobbyPublicMaps, KeepTheirButtonsWhileTheNumbersChange) {
    TestWorld world;
    GameObject& root = Widgets::Place(CreateCanvas("Lobby").gameObject, "Maps").gameObject;
    auto& ui = root.AddComponent<MultiplayerLobbySceneUi>();
    ui._publicRoomsRoot = root.GetTransform();
    ui._publicRoomItemPrefab = Resources().Load<GameObject>("Lobby/PublicMap");
    const auto texts = [&] {
        std::vector<std::string> found;
        for (const auto* item : root.GetComponentsInChildren<MultiplayerLobbyPublicRoomItemView>())
            found.push_back(item->Name() + "|" + item->_roomNameLabel->GetText() + "|" +
                            item->_playerCountLabel->GetText());
        return found;
    };
    ui.RedrawPublicRooms({{.MapId = "BigCity", .PlayerCount = -1},
                          {.MapId = "Atlantis", .PlayerCount = 2},
                          {.RoomName = "ours", .PlayerCount = 3}});
    EXPECT_THAT(texts(),
                ElementsAre("PublicMap_BigCity|Big City|0", "PublicMap_Atlantis|Atlantis|2", "PublicMap|ours|3"));
    const GameObject* city = GameObject::Find("PublicMap_BigCity");
    ui.RedrawPublicRooms({{.DisplayName = "Grass", .MapId = "Flatgrass"}, {.MapId = "BigCity", .PlayerCount = 4}});
    world.RunFrames(1);
    EXPECT_THAT(texts(), ElementsAre("PublicMap_Flatgrass|Grass|0", "PublicMap_BigCity|Big City|4"));
    EXPECT_EQ(GameObject::Find("PublicMap_BigCity"), city);
}

}  // namespace
}  // namespace game
