#include "content/DlcManager.h"

#include "../core/MenuWorld.h"
#include "actors/SkillEditor.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/MainKelvaryPanel.h"
#include "content/AssetBundlesSample.h"
#include "content/AssetBundlesTools.h"
#include "content/DownloadableObject.h"
#include "core/iOSManager.h"
#include "engine/base/Scenes.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "support/Archive.h"
#include "support/WebServer.h"

namespace game {
namespace {

using Answer = WebServer::Answer;

// A siren that is only three metres high.
const std::string smallSiren =
    R"({"kind":"object","row":{"archetype":"humanoid","head":"head-siren","height":3,"health":50}})";

// The main menu with the shop of downloads open.
class ShopWorld : public MenuWorld {
public:
    ShopWorld(const Files::Path& stored, const std::string& server) : MenuWorld(stored) {
        Preferences().SetInt("AgePopup_AgeSaved", 1);
        Platform().settings["bundleServer"] = server;
        Platform().device.applicationVersion = "1.2.3";
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        GetScenes().LoadNow("MainMenu");
        RunRealSeconds(0.5);
        Tap("DownloadsButton");
        RunRealSeconds(0.5);
    }
    DownloadableObject& Card(std::string_view name) {
        for (const auto& card : DlcManager::Instance()->downloadableObjects)
            if (card->objectName == name) return *card;
        throw std::runtime_error("there is no card " + std::string(name));
    }
    // Presses the card's button and waits until the download has ended. Returns the text on the card.
    std::string Download(DownloadableObject& card) {
        card.OnDownloadButtonClick();
        EXPECT_TRUE(RunUntil([&] {
            const std::string& status = card.statusTxt->GetText();
            return status == "Downloaded!" || card.downloadButton.button->Interactable();
        }));
        return card.statusTxt->GetText();
    }
    static std::string Recorded() { return Files::Read(DlcManager::filePath()).value_or(""); }
    static const std::string failed;
};

const std::string ShopWorld::failed = "There's an error. Try again";

TEST(DlcManager, ADownloadStandsOnTheMapAndIsThereAfterARestart) {
    WebServer server([](const WebServer::Request& request) {
        return request.path == "/bundles/org.kelvary.game/android/1.2.3/siren.pack"
                   ? Answer(MakeArchive({{"Siren.template", smallSiren}}))
                   : Answer("", 404);
    });
    const std::string recorded = R"({"loadedObjects":[)" + std::to_string(int(GameObjectType::Siren)) + "]}";
    TemporaryFolder folder;
    const auto heightOf = [](TestWorld& world) -> float {
        const Task<GameObject*> load = GameObjectManager::Instance()->ConvertEnumToPrefab(GameObjectType::Siren);
        world.RunUntil([&] { return load.IsDone(); });
        return load.Result() ? load.Result()->GetComponent<CapsuleCollider>()->Height() : 0;
    };
    {
        ShopWorld world(folder.path, server.Address());
        EXPECT_EQ(heightOf(world), 0) << "it is not here yet";
        EXPECT_EQ(world.Download(world.Card("Boat")), ShopWorld::failed);
        EXPECT_EQ(ShopWorld::Recorded(), "");
        DownloadableObject& siren = world.Card("Siren");
        world.Tap("DownloadSiren");
        EXPECT_EQ(world.Download(siren), "Downloaded!");
        EXPECT_FALSE(siren.downloadButton.button->gameObject.ActiveSelf());
        EXPECT_TRUE(siren.hereTxt->gameObject.ActiveSelf());
        EXPECT_FALSE(world.Card("Boat").hereTxt->gameObject.ActiveSelf()) << "it would shine through the button";
        EXPECT_EQ(siren.sliders.front()->Value(), 1);
        EXPECT_EQ(ShopWorld::Recorded(), recorded);
        EXPECT_EQ(DlcManager::Instance()->GetShopCharacters(), std::vector{GameObjectType::Siren});
        EXPECT_EQ(server.Requests().size(), 2u) << "a second tap starts no second download";
        GameObject& strengths = FindComponent<SkillEditor>(true)->gameObject;
        for (int opening = 0; opening < 3; ++opening) {
            strengths.SetActive(true);
            world.RunRealSeconds(opening == 0 ? 8 : 1);
            strengths.SetActive(false);
        }
        const auto rows = strengths.GetComponentsInChildren<SkillPanel>(true);
        EXPECT_GT(rows.size(), 300u);
        EXPECT_EQ(std::ranges::count(rows, GameObjectType::Siren, &SkillPanel::typeOfActor), 1);
        EXPECT_EQ(heightOf(world), 3);
    }
    ShopWorld world(folder.path, server.Address());
    EXPECT_FALSE(world.Card("Siren").downloadButton.button->gameObject.ActiveSelf());
    world.Tap("BackButton");
    world.Tap("PlayButton");
    world.Tap("FlatgrassMapButton");
    ASSERT_TRUE(world.RunUntil([] { return FindComponent<MainKelvaryPanel>(true); }, 20));
    world.RunRealSeconds(3);
    auto& panel = *FindComponent<MainKelvaryPanel>(true);
    panel.Show();
    world.RunRealSeconds(1);
    const ChooseButton* item = panel.FindButton(GameObjectType::Siren);
    EXPECT_TRUE(item->gameObject.ActiveSelf() && item->button->Interactable());
    EXPECT_FALSE(panel.FindButton(GameObjectType::Boat)->gameObject.ActiveSelf());
    EXPECT_EQ(heightOf(world), 3);
    EXPECT_EQ(server.Requests().size(), 2u) << "it is kept on the device";
    const Task<GameObject*> made = GameObjectManager::Instance()->SpawnNewObject(
        GameObjectManager::Instance()->gameObjectConfig->cashedGameObjects[GameObjectType::Siren], {0, 0, 20},
        Quaternion::Identity, false, false);
    EXPECT_TRUE(world.RunUntil([&] { return made.IsDone(); }));
    EXPECT_TRUE(made.Result());
}

TEST(DlcManager, ADownloadGoesOnWhenThePlayerLeavesTheMenu) {
    WebServer server([](const WebServer::Request&) { return Answer(MakeArchive({{"Siren.template", smallSiren}})); });
    TemporaryFolder folder;
    ShopWorld world(folder.path, server.Address());
    world.Tap("DownloadSiren");
    GetScenes().LoadNow("Flatgrass");
    EXPECT_TRUE(world.RunUntil([] { return !ShopWorld::Recorded().empty(); }));
    GetScenes().LoadNow("MainMenu");
    world.Tap("DownloadsButton");
    EXPECT_TRUE(world.Card("Siren").hereTxt->gameObject.ActiveSelf());
}

// Wrong answers of a server don't stop the game: nothing is recorded, and the player may try again.
TEST(DlcManager, RefusesWhatItCannotUse) {
    const auto with = [](const std::string& row) {
        return MakeArchive({{"Siren.template", R"({"kind":"object","row":)" + row + "}"}});
    };
    const struct {
        const char* what;
        std::string pack;
        int exceptions;
    } cases[] = {{"a page", "<html>Log in first</html>", 0},
                 {"nothing", "", 0},
                 {"an empty archive", MakeArchive({{"Readme.txt", "Hello"}}), 0},
                 {"a way out", MakeArchive({{"../../Siren.template", smallSiren}}), 0},
                 {"an unknown type", MakeArchive({{"Sirenn.template", smallSiren}}), 0},
                 {"another kind", MakeArchive({{"Siren.template", R"({"kind":"program","code":"rm"})"}}), 0},
                 {"no record", MakeArchive({{"Siren.template", "{"}}), 0},
                 {"an unknown archetype", with(R"({"archetype":"god"})"), 1},
                 {"a missing model", with(R"({"archetype":"creature","model":"../../../etc/passwd"})"), 1},
                 {"a giant", with(R"({"archetype":"humanoid","height":1e9})"), 1},
                 {"a wrong type", with(R"({"archetype":"humanoid","height":[]})"), 1}};
    std::string pack;
    WebServer server([&](const WebServer::Request&) { return Answer(pack); });
    for (const auto& each : cases) {
        pack = each.pack;
        TemporaryFolder folder;
        ShopWorld world(folder.path, server.Address());
        world.ExpectExceptions(each.exceptions);
        DownloadableObject& siren = world.Card("Siren");
        EXPECT_EQ(world.Download(siren), ShopWorld::failed) << each.what;
        EXPECT_TRUE(siren.downloadButton.button->Interactable()) << each.what;
        EXPECT_EQ(siren.sliders.front()->Value(), 0) << each.what;
        EXPECT_EQ(ShopWorld::Recorded(), "") << each.what;
    }
    EXPECT_EQ(server.Requests().size(), std::size(cases));
}

TEST(DlcManager, CountsAdsAndListsTheNewestFirst) {
    TemporaryFolder folder;
    ShopWorld world(folder.path, "");
    EXPECT_TRUE(world.IsShown("NoServer"));
    const DlcManager& shop = *DlcManager::Instance();
    ASSERT_GT(shop.objects.size(), 20u);
    EXPECT_EQ(shop.downloadableObjects.size(), shop.objects.size());
    EXPECT_EQ(shop.downloadableObjects.front()->objectName, shop.objects.back().objectName);
    for (const DlcObject& object : shop.objects)
        EXPECT_TRUE(shop.DownloadableObjectsContainsObject(DlcManager::ConvertStringToEnum(object.objectName)));
    for (const auto& card : shop.downloadableObjects)
        EXPECT_NE(DlcManager::ConvertStringToEnum(card->objectName), GameObjectType::None) << card->objectName;

    DownloadableObject& adItem = *shop.downloadableObjects.back();
    ASSERT_TRUE(adItem.isAds());
    EXPECT_EQ(adItem.rewardTxt->GetText(), "0/2");
    adItem.OnDownloadButtonClick();
    EXPECT_EQ(adItem.rewardTxt->GetText(), "1/2");
    EXPECT_EQ(adItem.statusTxt->GetText(), "Enemies");
    EXPECT_EQ(world.Download(adItem), ShopWorld::failed);
    EXPECT_EQ(adItem.rewardTxt->GetText(), "2/2") << "the ads still count";
}

TEST(AssetBundles, AreAskedForByNameAndVersion) {
    TestWorld world;
    using Offline = Quorvant::AssetBundles::AssetBundlesTools;
    using Online = QuorvantCOnline::AssetBundles::AssetBundlesTools;
    Platform().device.applicationVersion = "1.2.3";
    EXPECT_EQ(Offline::GetServerPath("policecar"), "") << "no server is set";
    WebServer server([](const WebServer::Request& request) {
        return request.path.ends_with("policecar.pack") ? Answer(MakeArchive({{"a.txt", "a"}})) : Answer("", 500);
    });
    Platform().settings["bundleServer"] = server.Address();
    const std::string start = server.Address("/bundles/org.kelvary.game/android/1.2.3");
    EXPECT_EQ(Offline::GetServerPath("policecar"), start + "/policecar.pack");
    EXPECT_EQ(Offline::GetServerPath(""), start);
    EXPECT_EQ(Online::GetServerPath(""), start + "/.pack");
    EXPECT_EQ(Offline::GetServerPath("../a?b"), start + "/..%2Fa%3Fb.pack");

    // Two requests at once and a later one all get the same pack.
    EXPECT_FALSE(Online::IsAssetDownloaded("policecar"));
    std::vector<PackRef> packs;
    std::vector<std::string> errors;
    std::vector<float> progress;
    const auto ask = [&](const char* name) {
        Online::DownloadAssets(
            name,
            [&](const PackRef& pack, int number) {
                EXPECT_EQ(number, 7);
                packs.push_back(pack);
            },
            [&](float part) { progress.push_back(part); }, [&](const std::string& error) { errors.push_back(error); },
            7);
    };
    ask("policecar");
    ask("policecar");
    ASSERT_TRUE(world.RunUntil([&] { return packs.size() == 2; }));
    ask("policecar");
    ask("none");
    ASSERT_TRUE(world.RunUntil([&] { return packs.size() == 3 && errors.size() == 1; }));
    EXPECT_EQ(packs[0], packs[1]);
    EXPECT_EQ(packs[0], packs[2]);
    EXPECT_EQ(progress.back(), 1) << "also before an error";
    EXPECT_TRUE(Online::IsAssetDownloaded("policecar"));
}

// Players have such files. If this fails, mend the record: the file stays as it is.
TEST(DlcManager, AFileOfTheFirstVersionLoadsForEver) {
    TestWorld world;
    const std::string text =
        Files::Read(Files::Asset().parent_path() / "tests/game/content/files/LoadedBundles").value_or("");
    Files::Write(DlcManager::filePath(), text);
    const auto loaded = DlcManager::ReadJson();
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded->loadedObjects, (std::vector{GameObjectType::Siren, GameObjectType::Piano}));
    EXPECT_EQ(PlainJson::Write(*loaded), text);
}

TEST(AssetBundles, HaveAScreenThatTellsWhatTheServerSends) {
    MenuWorld world;
    WebServer server([](const WebServer::Request& request) {
        return request.path.ends_with("policecar.pack") ? Answer(MakeArchive({{"a.txt", "a"}})) : Answer("", 500);
    });
    Platform().settings["bundleServer"] = server.Address();
    for (const auto& [name, status] : {std::pair("policecar", "Downloaded!"), {"none", "Server error!"}}) {
        GetScenes().LoadNow("AssetBundlesSample");
        auto& screen = *FindComponent<AssetBundlesSample>(true);
        screen._assetNameField->SetText(name);
        world.Tap("DownloadAssetsButton");
        EXPECT_TRUE(world.RunUntil([&] { return screen._statusLabel->GetText().starts_with(status); })) << name;
        EXPECT_EQ(screen._progressValueLabel->GetText(), "100%");
    }
}

}  // namespace
}  // namespace game
