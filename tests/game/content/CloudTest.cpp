#include <gtest/gtest.h>

#include "content/CloudManager.h"
#include "content/CloudWindow.h"
#include "content/SaveManager.h"
#include "content/SavePresetsManager.h"
#include "content/VeltroServer.h"
#include "core/RecordFile.h"
#include "economy/CoinsManager.h"
#include "engine/data/Base64.h"
#include "engine/data/Preferences.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"
#include "game/catalogue/BuilderScene.h"
#include "game/core/MenuWorld.h"
#include "game/economy/OtherGame.h"
#include "menu/MainPanelManager.h"
#include "support/MakersServer.h"

namespace game {
namespace {

SaveData MakeSave(const std::string& name, std::vector<GameObjectType> types = {}) {
    SaveData save;
    save.mapName = "Flatgrass";
    save.presetName = name;
    save.content_type = ServerSaveTypes::MapSave;
    save.imageData = ToBase64(Texture(4, 4, Color::Red).ToPng());
    for (const GameObjectType type : types) save.savedObjects.emplace_back().gameObjectType = type;
    return save;
}

// The main menu with the panel of shared saves, and a player with coins.
class CloudPanel : public MenuWorld {
public:
    explicit CloudPanel(const MakersServer& server) {
        server.Introduce();
        Preferences().SetInt("AgePopup_AgeSaved", 1);
        GameObject::Create("CoinsManager").AddComponent<CoinsManager>().ChangeCoins(500);
        GameObject::Create("CloudManager").AddComponent<CloudManager>();
        GetScenes().LoadNow("MainMenu");
        RunRealSeconds(0.5);
    }
    CloudWindow& Window() { return *FindComponent<CloudWindow>(true); }
    // Opens the panel and waits until it has loaded.
    void Open() {
        Tap("CloudButton");
        EXPECT_TRUE(RunUntil([&] { return !Window().loading->ActiveSelf(); }));
        RunRealSeconds(0.5);
    }
    std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (const auto& object : Window().cloudObjects) names.push_back(object->loadedData.presetName);
        return names;
    }
    CloudObject& Find(const std::string& name) {
        for (const auto& object : Window().cloudObjects)
            if (object->loadedData.presetName == name) return *object;
        throw std::runtime_error("nobody shared " + name);
    }
    static Files::Path FileOf(const std::string& name, ServerSaveTypes type = ServerSaveTypes::MapSave) {
        return SaveManager::GetPathByType(type) / (name + ".json");
    }
};

TEST(Cloud, ComesPageByPage) {
    MakersServer server;
    for (int i = 0; i < 23; ++i) server.Share("", PlainJson::Write(MakeSave(std::to_string(i))), 100 - i);
    CloudPanel world(server);
    world.Open();
    EXPECT_EQ(world.Window().cloudObjects.size(), 10u);
    for (const size_t shown : {20u, 23u}) {
        ASSERT_TRUE(world.Window().loadMoreButon->gameObject.ActiveSelf());
        world.Window().LoadMoreContent();
        world.Window().LoadMoreContent();  // an impatient player
        ASSERT_TRUE(world.RunUntil([&] { return world.Window().cloudObjects.size() == shown; }));
        world.RunRealSeconds(0.5);
    }
    EXPECT_FALSE(world.Window().loadMoreButon->gameObject.ActiveSelf());
    for (int i = 0; i < 23; ++i) EXPECT_EQ(world.Names()[i], std::to_string(i));

    // Another window shows what was fetched before, without asking again.
    const size_t asked = server.Requests().size();
    GetScenes().LoadNow("MainMenu");
    world.RunRealSeconds(0.5);
    world.Open();
    EXPECT_EQ(world.Window().cloudObjects.size(), 10u);
    world.Window().LoadMoreContent();
    world.RunRealSeconds(0.5);
    EXPECT_EQ(world.Window().cloudObjects.size(), 20u);
    EXPECT_EQ(server.Requests().size(), asked);
}

TEST(Cloud, LeavesOutWhatIsDamaged) {
    const std::string good = PlainJson::Write(MakeSave("Good"));
    const MakersServer::Json rows = {7,
                                     nullptr,
                                     "text",
                                     {{"id", "many"}, {"data", good}},
                                     {{"id", 1}, {"data", 12}},
                                     {{"id", 2}, {"data", "{"}},
                                     {{"id", 3}},
                                     {{"id", 4}, {"data", good}, {"downloads", 1e99}},
                                     {{"id", 5}, {"data", good}}};
    MakersServer server;
    server.AnswerInstead("/rest/v1/rpc/GetAllContentCount", WebServer::Answer("2147483647"));
    server.AnswerInstead("/rest/v1/kelvary_users_content", WebServer::Answer(rows.dump()));
    CloudPanel world(server);
    world.Open();
    EXPECT_EQ(world.Names(), std::vector<std::string>{"Good"});
    EXPECT_EQ(world.Window().cloudObjects[0]->loadedData.id, 5);

    // An empty page is the last one, whatever number of rows the server tells.
    server.AnswerInstead("/rest/v1/kelvary_users_content", WebServer::Answer("[]"));
    world.Window().LoadMoreContent();
    world.RunRealSeconds(0.5);
    EXPECT_FALSE(world.Window().loadMoreButon->gameObject.ActiveSelf());
}

TEST(Cloud, SaysWhenItCannotBeReachedAndAsksAgain) {
    const std::pair<const char*, WebServer::Answer> cases[] = {
        {"/rest/v1/rpc/GetAllContentCount", WebServer::Answer("", 500)},
        {"/rest/v1/kelvary_users_content", WebServer::Answer("[]", 500)},
        {"/rest/v1/kelvary_users_content", WebServer::Answer("<html>")},
        {"/rest/v1/kelvary_users_content", WebServer::Answer("{}")},
        {"/rest/v1/kelvary_users_content", WebServer::Answer("5")},
        {"/rest/v1/kelvary_users_content", WebServer::Answer(std::string(100000, '['))}};
    MakersServer server;
    server.Share("", PlainJson::Write(MakeSave("Castle")));
    CloudPanel world(server);
    Web().SetReachable(true);
    for (const auto& [path, answer] : cases) {
        server.AnswerInstead(path, answer);
        world.Open();
        EXPECT_NE(world.Window().notice->GetText(), "") << path << answer.body.substr(0, 9);
        EXPECT_TRUE(world.Window().cloudObjects.empty());
        world.Tap("BackButton");
        world.RunRealSeconds(1.5);
        server.AnswerAgain(path);
    }
    world.Open();
    EXPECT_EQ(world.Names(), std::vector<std::string>{"Castle"});
    EXPECT_EQ(world.Window().notice->GetText(), "");
}

TEST(Cloud, ComesOnceThereIsAConnectionAlsoWhileTheWindowIsClosed) {
    MakersServer server;
    const std::string name = "A castle on a hill above a long river";
    server.Share("", PlainJson::Write(MakeSave(name)));
    CloudPanel world(server);
    Web().SetReachable(false);
    world.Open();
    EXPECT_NE(world.Window().notice->GetText(), "");
    world.Tap("BackButton");
    world.RunRealSeconds(1.5);
    Web().SetReachable(true);
    ASSERT_TRUE(world.RunUntil([&] { return !world.Window().cloudObjects.empty(); }));
    world.RunRealSeconds(0.5);
    world.Open();
    EXPECT_EQ(world.Window().notice->GetText(), "") << "it would cover the list";
    EXPECT_LT(world.Find(name).nameTxtRect->transform.LocalPosition().x, -10) << "long names scroll";
}

TEST(Cloud, AddsToThePlayersSaves) {
    MakersServer server;
    using enum GameObjectType;
    server.Share("", PlainJson::Write(MakeSave("Castle", {Barrel})), 9);
    server.Share("", PlainJson::Write(MakeSave("War", {T72, Abrams, Plane, T72})), 8);
    server.Share("", PlainJson::Write(MakeSave("../../outside")), 7);
    SaveData composition = MakeSave("Cart");
    composition.kelvarySaver.objects.resize(1);
    server.Share("", PlainJson::Write(composition), 6);
    CloudPanel world(server);
    world.Open();

    world.Find("Castle").OnAddButtonClick();
    const auto castle = RecordFile::Load<SaveData>(world.FileOf("Castle"));
    ASSERT_TRUE(castle);
    EXPECT_EQ(castle->id, 1);
    EXPECT_GT(castle->date, "2020") << "it is the newest in the list";
    EXPECT_TRUE(world.Find("Castle").frame->ActiveSelf());
    EXPECT_FALSE(world.Find("Castle").addButton->ActiveSelf());
    EXPECT_TRUE(world.RunUntil([&] { return server.Rows()[0]["downloads"] == 10; }));

    // Things from two packs, each paid once, and only with enough coins.
    EXPECT_EQ(world.Find("War").Price(), 299 + 199);
    CoinsManager::Instance()->ChangeCoins(-3);
    world.Find("War").OnAddButtonClick();
    EXPECT_FALSE(Files::Exists(world.FileOf("War")));
    EXPECT_EQ(*CoinsManager::coins, 497);
    CoinsManager::Instance()->ChangeCoins(1);
    ASSERT_TRUE(Files::Write(world.FileOf("War"), "{}"));
    world.Find("War").OnAddButtonClick();
    EXPECT_TRUE(world.Window().renamePanel->ActiveSelf()) << "he has one of this name";
    world.Window().renameInput->SetText("Castle");
    world.Window().Rename();
    EXPECT_TRUE(world.Window().thisNameAlreadyExists->ActiveSelf());
    EXPECT_EQ(*CoinsManager::coins, 498);
    world.Window().renameInput->SetText("Peace");
    world.Window().Rename();
    EXPECT_TRUE(Files::Exists(world.FileOf("Peace")));
    EXPECT_EQ(*CoinsManager::coins, 0);
    CoinsManager::Instance()->ChangeCoins(5);
    EXPECT_EQ(Files::List(SaveManager::GetPathByType(ServerSaveTypes::MapSave)).size(), 3u);

    world.Find("../../outside").OnAddButtonClick();
    EXPECT_TRUE(Files::Exists(world.FileOf("outside"))) << "it stays in its folder";
    world.Find("Cart").OnAddButtonClick();
    const auto cart = RecordFile::Load<SaveData>(world.FileOf("Cart", ServerSaveTypes::KelvarySave));
    ASSERT_TRUE(cart);
    EXPECT_EQ(cart->content_type, ServerSaveTypes::KelvarySave);
}

TEST(Cloud, WhoLacksCoinsComesBackFromTheShop) {
    MakersServer server;
    server.Share("", PlainJson::Write(MakeSave("War", {GameObjectType::T72})));
    CloudPanel world(server);
    world.Open();
    CoinsManager::ChangeCoins(-500);
    world.Find("War").OnAddButtonClick();
    for (const char* panel : {"Shop", "Cloud", "Home"}) {
        world.RunRealSeconds(1.5);
        const MainPanelManager& menu = *MainPanelManager::Instance();
        EXPECT_EQ(menu.panels[size_t(menu.currentPanelIndex)].panelName, panel);
        if (panel != std::string("Shop")) {
            EXPECT_EQ(world.Window().message->GetText(), "") << "he may have more now";
        }
        if (menu.currentPanelIndex != 0) world.Tap("BackButton");
    }
}

TEST(Cloud, TheShopOpensOverItOnMaps) {
    MakersServer server;
    server.Share("", PlainJson::Write(MakeSave("War", {GameObjectType::T72})));
    BuilderScene scene;
    server.Introduce();
    GameObject::Create("CoinsManager").AddComponent<CoinsManager>();
    GameObject::Create("CloudManager").AddComponent<CloudManager>();
    FindComponent<SavePresetsManager>(true)->gameObject.SetActive(true);
    for (const char* button : {"PresetCloudButton", "CloudBuyButton", "ShopCloseButton", "CloudCloseButton"})
        scene.Tap(button);
}

TEST(Cloud, CoinsThatAnotherGameHasSpentBuyNothing) {
    MakersServer server;
    server.Share("", PlainJson::Write(MakeSave("War", {GameObjectType::T72})));
    CloudPanel world(server);
    world.Open();
    SpendCoinsElsewhere();
    world.Find("War").OnAddButtonClick();
    EXPECT_FALSE(Files::Exists(world.FileOf("War")));
    EXPECT_EQ(*CoinsManager::coins, 0);
}

TEST(Cloud, NobodyPaysForWhatCannotBeStored) {
    MakersServer server;
    server.Share("", PlainJson::Write(MakeSave("War", {GameObjectType::T72})));
    CloudPanel world(server);
    world.Open();
    const Files::Path folder = SaveManager::GetPathByType(ServerSaveTypes::MapSave);
    Files::Delete(folder);
    ASSERT_TRUE(Files::Write(folder, "in the way"));
    world.Find("War").OnAddButtonClick();
    EXPECT_EQ(*CoinsManager::coins, 500);
    EXPECT_NE(world.Window().message->GetText(), "");
}

TEST(Cloud, PlayersShareWhatTheySaved) {
    MakersServer server;
    server.Share("Map", "{}");
    BuilderScene scene;
    server.Introduce();
    Platform().device.id = "c0ffee";
    GameObject::Create("CloudManager").AddComponent<CloudManager>();
    auto& screen = *FindComponent<SavePresetsManager>(true);
    screen.gameObject.SetActive(true);
    SaveData save = MakeSave("Map", {GameObjectType::CompositeVorlim});
    Texture photo(400, 400);
    for (int i = 0; i < 400 * 400; ++i) photo.SetPixel(i % 400, i / 400, Color::Hex(uint32_t(i) * 40503 & 0xffffff));
    SavedCharacter& monster = save.savedObjects[0].savedCharacter;
    monster.imageData = ToBase64(photo.ToPng());
    monster.defaultImageSize = 400;
    ASSERT_TRUE(RecordFile::Save(SaveManager::GetPathByType(ServerSaveTypes::MapSave) / "Map.json", save));
    screen.AddPresetToList("Map.json", ServerSaveTypes::MapSave);

    const auto& question = screen.nameIsNotAvailableStuff;
    const auto isDone = [&] { return screen.uploadingStuff->uploadingSucces->ActiveSelf(); };
    screen.ExportToCloudStart();
    ASSERT_TRUE(scene.RunUntil([&] { return question.tab->ActiveSelf(); })) << "the name is taken";
    question.inputField->SetText("Ж" + std::string(40, 'x'));
    screen.CheckNameInInputField();
    EXPECT_TRUE(question.nameIsTooLong->ActiveSelf() && question.nameIsNotOnlyInLatin->ActiveSelf());
    EXPECT_EQ(std::ranges::count(question.messageText->GetText(), '\n'), 1);
    question.inputField->SetText("My map");
    for (int press = 0; press < 2; ++press) screen.CheckNameInInputField();
    ASSERT_TRUE(scene.RunUntil(isDone));
    EXPECT_FALSE(question.tab->ActiveSelf());
    EXPECT_EQ(screen.selectedPresset->loadedData.presetName, "My map") << "here it is called so, too";

    scene.RunRealSeconds(0.3);
    EXPECT_EQ(server.Rows().size(), 2u) << "a double press shares it once";
    const auto row = server.Rows()[1];
    EXPECT_EQ(row["name"], "My map");
    EXPECT_EQ(row["moderated"], false);
    EXPECT_EQ(row["content_type"], 2);
    EXPECT_EQ(row.dump().find("c0ffee"), std::string::npos) << "others must not see this player's identity";
    const auto shared = PlainJson::Read<SaveData>(row["data"].get<std::string>());
    EXPECT_EQ(SaveManager::StringToTexture(shared->imageData)->Width(), 256);
    const SavedCharacter& face = shared->savedObjects[0].savedCharacter;
    EXPECT_LT(face.imageData.size(), monster.imageData.size() / 5) << "others load ten maps at once";
    EXPECT_EQ(SaveManager::StringToTexture(face.imageData)->Width(), int(face.defaultImageSize));
    SpriteRef icon;
    VeltroServer::GetImage(row["icon"], [&](SpriteRef sprite) { icon = sprite; });
    EXPECT_TRUE(scene.RunUntil([&] { return icon != nullptr; }));

    // Without the server the screen says so, and can be used again.
    scene.RunRealSeconds(2);
    Platform().settings.clear();
    screen.ExportToCloudStart();
    EXPECT_TRUE(scene.RunUntil([&] { return screen.uploadingStuff->uploadingError->ActiveSelf(); }));
    scene.RunRealSeconds(2);
    EXPECT_FALSE(screen.uploadingStuff->uploadingParent->ActiveSelf());
}

// Players have such rows. If this fails, mend the records.
TEST(Cloud, RowsOfTheFirstVersionAreReadForEver) {
    const Files::Path file = Files::Asset().parent_path() / "tests/game/content/files/shared.json";
    TestWorld world;
    auto& manager = GameObject::Create("CloudManager").AddComponent<CloudManager>();
    ASSERT_TRUE(manager.DeserializeLoadedContent(Files::Read(file).value_or("")));
    ASSERT_EQ(manager.allContent.size(), 2u);
    const CloudManager::Row &map = manager.allContent[0], &composition = manager.allContent[1];
    EXPECT_EQ(map.id, 17);
    EXPECT_EQ(map.downloads, 31);
    EXPECT_TRUE(map.moderated);
    EXPECT_EQ(map.upload_time, "2026-12-24T01:00:00+00:00");
    EXPECT_EQ(map.loadedData.savedObjects.size(), 2u);
    EXPECT_EQ(composition.content_type, 1);
    EXPECT_TRUE(composition.loadedData.IsComposition());
}

}  // namespace
}  // namespace game
