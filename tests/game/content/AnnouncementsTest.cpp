/*
 * Checks how announced things reach the game: a list from the remote settings names packs, these
 * are fetched from a server, and their contents become catalogue items and templates. A local
 * WebServer plays the server and builds its packs in memory. Each test makes its world, calls
 * Introduce to set up the connection, starts the announcements and runs time until they are ready.
 * The tests also cover the stored list, damaged lists, failed downloads and the form of the
 * addresses.
 */
#include "content/Announcements.h"

#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "boot/LoadedBundlesInit.h"
#include "catalogue/ChooseButton.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/iOSManager.h"
#include "economy/events/announcement/AnnouncementsDemo.h"
#include "engine/data/Files.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"
#include "game/catalogue/BuilderScene.h"
#include "support/Archive.h"
#include "support/WebServer.h"

namespace game {
namespace {

using Veltro::Services::PSA::Announcements;
using Veltro::Services::PSA::AnnouncementsServer;

constexpr const char* token = "token-of-the-announcements";
// The path for the pack "LampMan": its name stands in lower case between "announcement_" and
// ".pack".
constexpr const char* address = "/org.kelvary.game/ios/announcement_lampman.pack";

// Builds a pack of three entries that refer to each other by name: the data's "Prefab" leads to
// Lamp.template and its "Icon" to Icon.png. `asset` changes only the name under which the data
// lies in the pack.
std::string LampMan(const std::string& asset = "LampMan.asset") {
    const auto icon = Texture(32, 32, Color(0, 1, 0)).ToPng();
    return MakeArchive({{asset, R"({"Name":"LampMan","Prefab":"Lamp","Category":2,"Price":0,"Icon":"Icon"})"},
                        {"Lamp.template", R"({"kind":"object","row":{"archetype":"humanoid","head":"head-speaker"}})"},
                        {"Icon.png", {icon.begin(), icon.end()}}});
}

// The answers of the server on which the packs lie.
WebServer::Answer Serve(const WebServer::Request& request) {
    const auto found = request.headers.find("authorization");
    // The token is checked before the path, so a request without it gets 401 whatever it asks for.
    if (found == request.headers.end() || found->second != std::string("Bearer ") + token)
        return WebServer::Answer("no access", 401);
    if (request.path == address) return WebServer::Answer(LampMan());
    // This pack keeps its data under a name that differs from the pack's, while the data inside
    // still says LampMan.
    if (request.path.ends_with("announcement_other.pack")) return WebServer::Answer(LampMan("data.asset"));
    return WebServer::Answer("missing", 404);
}

// Leaves the world connected and in the iOS edition. Tests that need it otherwise change that
// after this call, since it would undo an earlier setting.
void Introduce(const WebServer& server, const std::string& list) {
    Platform().settings["announcementServer"] = server.Address("");
    Platform().settings["announcementToken"] = token;
    Platform().remoteSettings.values["PSA_ITEMS"] = list;
    Platform().remoteSettings.Request();
    Web().SetReachable(true);
    iOSManager::SetIsIOS(true);
}

bool IsReady() { return Announcements::Status() == Announcements::StatusType::Ready; }

TEST(Announcements, BringNewThingsIntoTheCatalogueOfTheirEdition) {
    WebServer server(Serve);
    for (const bool isIOS : {false, true}) {
        BuilderScene scene;
        Introduce(server, R"({"Items":[{"Date":1700000000,"Pack":"LampMan"}]})");
        iOSManager::SetIsIOS(isIOS);
        GameObject::Create("Init").AddComponent<LoadedBundlesInit>();
        // In the other edition the three seconds must run out without the announcements becoming
        // ready; on iOS they must become ready within that time.
        ASSERT_EQ(scene.RunUntil(IsReady, 3), isIOS);
        if (!isIOS) continue;
        // The date in the list is in seconds since the start of 1970: 1700000000 is 14 November
        // 2023, 22:13:20 UTC.
        EXPECT_EQ(Announcements::Items()[0].DateTime(), DateTime::FromParts(2023, 11, 14, 22, 13, 20));
        // The panel may be inactive, hence the `true`. Once switched on it gets a second to fill
        // itself before its buttons are searched.
        auto& panel = *FindComponent<MainKelvaryPanel>(true);
        panel.gameObject.SetActive(true);
        scene.RunRealSeconds(1);
        ChooseButton* item = nullptr;
        for (ChooseButton* each : panel.GetComponentsInChildren<ChooseButton>(true))
            if (each->Id == "LampMan") item = each;
        ASSERT_TRUE(item);
        EXPECT_EQ(item->gameObjectType, GameObjectType::LoadedBundle);
        // The type LoadedBundle does not say which announced thing is meant, so the pack's name
        // goes along with it.
        const Task<GameObject*> load =
            GameObjectManager::Instance()->ConvertEnumToPrefab(GameObjectType::LoadedBundle, "LampMan");
        ASSERT_TRUE(scene.RunUntil([&] { return load.IsDone(); }));
        ASSERT_TRUE(load.Result());
        auto& placed = Instantiate(*load.Result(), {3, 0, 6}, Quaternion::Identity);
        scene.RunSeconds(1);
        // The archetype "humanoid" in the pack's template must have made a real actor, not just a
        // model.
        EXPECT_TRUE(placed.GetComponent<CombatActorBase>());
    }
}

TEST(AnnouncementsDemo, ShowsTheFirstThingThatIsAnnounced) {
    WebServer server(Serve);
    TestWorld world;
    Introduce(server, "");
    // The demo takes its list from here; the production list was left empty above.
    Platform().remoteSettings.values["DEV_PSA_ITEMS"] = R"({"Items":[{"Date":1700000000,"Pack":"LampMan"}]})";
    GameObject& canvas = CreateCanvas("Demo").gameObject;
    const auto label = [&](const char* name) { return Ref<Text>(Widgets::Label(canvas, name, "")); };
    const auto& demo = GameObject::Create("Stage").AddComponent<AnnouncementsDemo>([&](AnnouncementsDemo& made) {
        made._bundleNameLabel = label("Name");
        made._bundleCategoryLabel = label("Category");
        made._bundlePriceLabel = label("Price");
        made._dateLabel = label("Date");
        made._bundleIconRenderer = Widgets::Picture(canvas, "Icon", nullptr);
    });
    ASSERT_TRUE(world.RunUntil(IsReady, 60));
    EXPECT_EQ(demo._bundleNameLabel->GetText(), "Name: LampMan");
    // The labels show words for the numbers in the pack: category 2 reads as Allies and price 0 as
    // Free.
    EXPECT_EQ(demo._bundleCategoryLabel->GetText(), "Category: Allies");
    EXPECT_EQ(demo._bundlePriceLabel->GetText(), "Price Type: Free");
    EXPECT_EQ(demo._dateLabel->GetText(), "Date: 11/14/2023 22:13:20");
    EXPECT_EQ(demo.transform.ChildCount(), 1);
}

TEST(Announcements, TheListIsKeptForTimesWithoutConnection) {
    WebServer server(Serve);
    TemporaryFolder player;
    // A list as players have it stored.
    const std::string list = *Files::Read(Files::Asset().parent_path() / "tests/game/content/files/psa.json");
    {
        // The worlds of this test share one player folder, so what the first one stores is there
        // for the later ones.
        TestWorld world(player.path);
        Introduce(server, list);
        Web().SetReachable(false);
        Announcements::Initialize(Announcements::ModeType::Production);
        world.RunRealSeconds(11);
        // Nothing is stored yet and there is no connection, so it keeps waiting even after 11
        // seconds, and asking for a prefab gives null.
        EXPECT_EQ(Announcements::Status(), Announcements::StatusType::FetchingRemoteConfig);
        EXPECT_FALSE(Announcements::GetObjectPrefab("Other"));
        Web().SetReachable(true);
        ASSERT_TRUE(world.RunUntil(IsReady, 12));
        EXPECT_TRUE(Announcements::GetObjectPrefab("Other")) << "its data has another name";
        EXPECT_TRUE(Announcements::GetLatestAnnouncementData());
        // The list has one entry, so 0 is its only index; -1 and 1 give null.
        EXPECT_FALSE(Announcements::GetAnnouncementData(-1) || Announcements::GetAnnouncementData(1));
        Announcements::UnloadBundles(true);
        EXPECT_FALSE(Announcements::GetAnnouncementData("Other"));
    }
    // The list is stored exactly as it came, and unloading the packs does not remove it.
    EXPECT_EQ(Files::Read(player.path / "psa.json"), list);
    // The three cases are text that is not JSON, JSON of the wrong shape, and a date that is not a
    // number. Each must be reported and must leave the good stored list alone.
    for (const char* damaged : {"no list", "[]", R"({"Items":[{"Date":"soon"}]})"}) {
        TestWorld world(player.path);
        Introduce(server, damaged);
        Announcements::Initialize(Announcements::ModeType::Production);
        world.RunRealSeconds(5);
        EXPECT_TRUE(world.Logged(LogKind::Error, "Failed to parse JSON: ")) << damaged;
        EXPECT_FALSE(IsReady());
        EXPECT_EQ(Files::Read(player.path / "psa.json"), list) << damaged;
    }
    TestWorld world(player.path);
    Introduce(server, "");
    Web().SetReachable(false);
    Announcements::Initialize(Announcements::ModeType::Production);
    // No time has run since Initialize, so the stored list is read at once. Its pack still needs
    // the connection, which comes back next.
    ASSERT_EQ(Announcements::Items().size(), 1u);
    Web().SetReachable(true);
    EXPECT_TRUE(world.RunUntil(IsReady));
}

TEST(Announcements, TheMakersOwnTestsHaveAListOfTheirOwnAndSaySo) {
    WebServer server(Serve);
    TestWorld world;
    // The production list is empty, so finding LampMan proves that the development list was used.
    Introduce(server, R"({"Items":[]})");
    Platform().remoteSettings.values["DEV_PSA_ITEMS"] = R"({"Items":[{"Date":1,"Pack":"LampMan"}]})";
    Announcements::Initialize(Announcements::ModeType::Development);
    ASSERT_TRUE(world.RunUntil(IsReady));
    EXPECT_TRUE(Announcements::GetObjectPrefab("LampMan"));
    // The test makes no text of its own, so the one found here was put up by the development mode.
    const auto* label = FindComponent<Text>(true);
    ASSERT_TRUE(label);
    EXPECT_EQ(label->GetText(), "DEV MODE");
}

TEST(Announcements, NamesStayInTheirAddress) {
    TestWorld world;
    EXPECT_EQ(AnnouncementsServer::AddressOf("LampMan"), "") << "without a server";
    // The setting ends with a slash, and the address must still have just one there.
    Platform().settings["announcementServer"] = "https://maker.example/";
    iOSManager::SetIsIOS(true);
    EXPECT_EQ(AnnouncementsServer::AddressOf("LampMan"), std::string("https://maker.example") + address);
    // Slash, question mark and hash become %2F, %3F and %23, so the name stays a single part of
    // the path and cannot lead into another folder or begin a query.
    EXPECT_EQ(AnnouncementsServer::AddressOf("../a?b#c"),
              "https://maker.example/org.kelvary.game/ios/announcement_..%2Fa%3Fb%23c.pack");
}

TEST(Announcements, APackThatFailsIsTriedAgain) {
    int asked = 0;
    // The first two requests fail with 500 and the third is answered properly. A count of exactly
    // 3 later shows that nothing is asked again after the success.
    WebServer server(
        [&](const auto& request) { return ++asked < 3 ? WebServer::Answer("later", 500) : Serve(request); });
    TestWorld world;
    Introduce(server, R"({"Items":[{"Date":1,"Pack":"LampMan"}]})");
    Announcements::Initialize(Announcements::ModeType::Production);
    ASSERT_TRUE(world.RunUntil(IsReady, 15));
    EXPECT_EQ(asked, 3);
    // Failed requests get logged easily together with their headers, so the token is looked for in
    // both kinds of entries.
    for (const LogKind kind : {LogKind::Info, LogKind::Error}) EXPECT_FALSE(world.Logged(kind, token));
}

}  // namespace
}  // namespace game
