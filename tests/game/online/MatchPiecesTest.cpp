#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/input/OwnKeys.h"
#include "engine/nav/NavMesh.h"
#include "engine/ui/Widgets.h"
#include "game/online/OnlineWorld.h"
#include "online/play/SpawnArea.h"
#include "online/session/chat/QuickChat.h"
#include "online/session/friends/bl_FriendList.h"
#include "online/session/hud/LobbyPieces.h"
#include "online/session/hud/UIListHandler.h"
#include "online/session/hud/bl_KillCamUI.h"
#include "online/session/hud/bl_Tweens.h"
#include "online/session/keys/bl_InputUI.h"
#include "online/session/store/ZarvekCoin.h"
#include "support/TestRoom.h"

// Tests parts of the matches that no window of the game uses yet.
namespace game {
namespace {

using namespace TarnwickOnline;
using Widgets::Label;

TEST(MatchPieces, ListsUseTheirItemsAgain) {
    TestWorld world;
    GameObject& panel = CreateCanvas("List").gameObject;
    UIListHandler list;
    list.PoolCount = 3;
    list.Prefab = Widgets::Place(panel, "Item").gameObject;
    list.Panel = panel.GetTransform();
    list.Initialize();
    EXPECT_EQ(list.Count(), 3u);
    const Ref<GameObject> first = list.Instantiate();
    list.Instantiate();
    list.Instantiate();
    EXPECT_EQ(&list.Instantiate(), first.Get());
    list.Clear();
    world.Step(0.02);
    EXPECT_TRUE(list.Instantiate().ActiveSelf()) << "it fills itself again";
    EXPECT_FALSE(list.Prefab->ActiveSelf());
}

TEST(MatchPieces, EachPlayerOfADeviceHasHisOwnCoins) {
    TestWorld world;
    ZarvekCoin coin;
    coin.CoinName = "Shell";
    coin.InitialCoins = 5;
    coin.CoinValue = 10;
    coin.Add(20, "Ann");
    coin.Deduct(99, "Bob");
    EXPECT_EQ(coin.GetCoins("Ann"), 25);
    EXPECT_EQ(coin.GetCoins("Bob"), 0);
    EXPECT_EQ(coin.GetCoins("Eve"), 5);
    EXPECT_TRUE(world.Logged(LogKind::Warning, "Something weird happen"));
    EXPECT_EQ(coin.DoConversion(99), 9);

    using Method = ZarvekItemUnlockability::UnlockabilityMethod;
    ZarvekItemUnlockability item;
    for (const auto& [method, unlocked, bought, byLevel] : {std::tuple(Method::UnlockedByDefault, true, false, false),
                                                            {Method::PurchasedOnly, true, true, false},
                                                            {Method::LevelUpOnly, true, false, true},
                                                            {Method::PurchasedOrLevelUp, true, true, true},
                                                            {Method::Hidden, false, true, true}}) {
        item.UnlockMethod = method;
        EXPECT_EQ(item.IsUnlocked(0), unlocked) << int(method);
        EXPECT_EQ(item.CanBePurchased(), bought) << int(method);
        EXPECT_EQ(item.CanBeUnlockedByLevel(), byLevel) << int(method);
    }
}

TEST(MatchPieces, FriendsAreKeptAndAskedForInTheLobby) {
    TestRoom room(2);
    for (int player : {0, 1}) room.Connect(player);
    const std::string other = room.Client(1).Me().UserId();
    auto as = room.As(0);
    Realtime().Me().SetNickname("Ann");
    Realtime().JoinLobby();
    room.Settle();
    auto& list = GameObject::Create("Friends").AddComponent<bl_FriendList>();
    room.Settle();
    std::string said;
    list.OnMessage.Add([&](const std::string& text) { said = text; });
    list.AddFriend(other);
    for (const char* refused : {"Ann", "a/b", "Null", ""}) list.AddFriend(refused);
    list.AddFriend(other);
    EXPECT_EQ(said, "Already has added this friend.");
    EXPECT_EQ(list.FriendsCount(), 1u);
    room.RunSeconds(2);
    ASSERT_EQ(list.GetFriends().size(), 1u);
    EXPECT_TRUE(list.GetFriends().front().online);

    auto& later = GameObject::Create("Later").AddComponent<bl_FriendList>();
    room.Settle();
    EXPECT_TRUE(later.IsPlayerFriend(other));
    later.RemoveFriend(other);
    EXPECT_EQ(later.FriendsCount(), 0u);
}

TEST(MatchPieces, AKeyThatIsTakenIsChangedOnlyWithConsent) {
    TestWorld world;
    GameObject& window = CreateCanvas("Keys").gameObject;
    GameObject& rowPrefab = Widgets::Place(window, "Row").gameObject;
    rowPrefab.AddComponent<bl_InputBindingUI>([&](bl_InputBindingUI& row) {
        row.Description = Label(rowPrefab, "Description", "");
        row.PrimaryText = Label(rowPrefab, "Primary", "");
        row.AlternativeText = Label(rowPrefab, "Alternative", "");
    });
    auto& question = window.AddComponent<bl_ConfirmationWindow>();
    question.content = Widgets::Place(window, "Question").gameObject;
    question.descriptionText = Label(*question.content, "Text", "");
    question.content->SetActive(false);
    auto& keys = window.AddComponent<bl_InputUI>([&](bl_InputUI& made) {
        made.rows.Prefab = rowPrefab;
        made.rows.Panel = window.GetTransform();
        made.confirmation = question;
        made.applyButton = Widgets::Place(window, "Apply").gameObject;
        made.revertButton = Widgets::Place(window, "Revert").gameObject;
    });
    world.Step(0.02);
    bl_InputBindingUI* jump = nullptr;
    const auto findJump = [&] {
        for (auto* row : window.GetComponentsInChildren<bl_InputBindingUI>())
            if (row->Description->GetText() == "Jump") jump = row;
    };
    findJump();
    ASSERT_TRUE(jump);
    for (auto* row : window.GetComponentsInChildren<bl_InputBindingUI>()) EXPECT_NE(row->Description->GetText(), "");
    const auto press = [&](Key key) {
        keys.Edit(*jump, false);
        Input().Press(key);
        Input().Release(key);
        world.Step(0.02);
        world.Step(0.02);
        return jump->PrimaryText->GetText();
    };
    EXPECT_EQ(press(Key::RightAlt), "Right Alt");
    EXPECT_EQ(press(Key::Escape), "Right Alt");
    press(Key::T);
    EXPECT_EQ(question.descriptionText->GetText(),
              "The key <b>T</b> is already used for <b>Write to all</b>, you want to change it anyway?");
    question.Cancel();
    EXPECT_EQ(jump->PrimaryText->GetText(), "Right Alt");
    press(Key::T);
    question.Confirm();
    EXPECT_EQ(jump->PrimaryText->GetText(), "T");
    EXPECT_EQ(bl_InputData::Instance().GetButtonName("GeneralChat"), "None");
    EXPECT_EQ(OwnKeys::InPlaceOf(Key::Space), std::vector{Key::T}) << "for the button on the screen";
    EXPECT_EQ(OwnKeys::InPlaceOf(Key::T), std::vector<Key>());
    keys.Revert();
    EXPECT_EQ(bl_InputData::Instance().GetButtonName("Jump"), "Space");

    // The rows show only some keys. For each other key that presses something on the screen, `OtherUse` says what it
    // does.
    const auto usual = nlohmann::json::parse(*Resources().Load<std::string>("input/desktop"))["keys"];
    for (const auto& [name, controls] : usual.items()) {
        const Key key = KeyFromName(name);
        const bool inRow = std::ranges::any_of(bl_InputData::Instance().mappedInstance.mapped.ButtonMap,
                                               [&](const ButtonData& button) { return button.PrimaryKey == key; });
        if (key == Key::None || key == Key::Escape) continue;  // keys with Shift, and the key that always leads out
        if (name.starts_with("Numpad")) continue;              // the keypad only types a friend's code
        EXPECT_NE(inRow, !bl_InputUI::OtherUse(key).empty()) << name;
    }
    world.Step(0.02);
    findJump();  // finds the row again, as all rows have been made anew
    press(Key::Q);
    EXPECT_NE(question.descriptionText->GetText().find("Open the catalogue"), std::string::npos);
    question.Confirm();
    EXPECT_EQ(OwnKeys::InPlaceOf(Key::Q), std::vector<Key>());
}

// Low things such as the bed of a cart are in the way, too. A slope of the ground is not.
TEST(MatchPieces, WhoComesIntoTheGameHasRoomForHisWholeBody) {
    for (const float slope : {0.0f, 30.0f})
        for (const auto& [height, thickness] : {std::pair(0.3f, 0.4f), std::pair(0.72f, 0.09f)}) {
            TestWorld world;
            PlayOnline();
            GameObject::Find("Ground")->GetTransform().SetRotation(Quaternion::Euler(slope, 0, 0));
            GameObject& cart = GameObject::Create("Cart");
            cart.SetLayer(Layer::GravyGunObject);
            cart.GetTransform().SetPose({-2, height, 0}, Quaternion::Euler(slope, 0, 0));
            cart.AddComponent<BoxCollider>().SetSize({8, thickness, 12});
            auto& area = GameObject::Create("Area").AddComponent<TarnwickOnline::SpawnArea>();
            area.bounds = {{0, 6, 0}, {5, 0, 3}};
            for (int i = 0; i < 20; ++i) {
                const Vector3 place = area.GetPoint();
                EXPECT_NE(place, area.bounds.center) << "there is room";
                EXPECT_GT(place.x, 2.3f) << "in the cart";
            }
        }
}

// A player could not get down from a roof.
TEST(MatchPieces, NobodyComesIntoTheGameOnARoof) {
    TestWorld world;
    PlayOnline();
    GameObject& stall = GameObject::Create("Stall");
    stall.GetTransform().SetPosition({0, 1.25f, 0});
    stall.AddComponent<BoxCollider>().SetSize({3, 2.5f, 3});
    Navigation().BuildNow();
    auto& area = GameObject::Create("Area").AddComponent<TarnwickOnline::SpawnArea>();
    area.bounds = {{0, 1, 0}, {4, 1, 4}};
    for (int i = 0; i < 100; ++i) EXPECT_LT(area.GetPoint().y, 0.5f);
}

TEST(MatchPieces, TweensComeAndGo) {
    TestWorld world;
    GameObject& panel = CreateCanvas("Panel").gameObject;
    panel.SetActive(false);
    auto& group = panel.AddComponent<CanvasGroup>();
    auto& tween = panel.AddComponent<bl_TweenCurveAlpha>();
    int finished = 0;
    tween.m_OnFinish.Add([&] { ++finished; });
    TweenHelper::SetActiveTween(&panel, true);
    EXPECT_EQ(group.alpha, 0);
    world.RunSeconds(1.1);
    EXPECT_EQ(group.alpha, 1);
    TweenHelper::SetActiveTween(&panel, false);
    EXPECT_TRUE(panel.ActiveSelf());
    world.RunSeconds(1.1);
    EXPECT_FALSE(panel.ActiveSelf());
    EXPECT_EQ(finished, 2);
    TweenHelper::SetActiveTween(nullptr, true);
}

TEST(MatchPieces, TheQuickListForgets) {
    TestWorld world;
    GameObject& canvas = CreateCanvas("Quick").gameObject;
    GameObject& line = Widgets::Place(canvas, "Line").gameObject;
    Label(line, "Text", "");
    line.SetActive(false);
    auto& quick = canvas.AddComponent<QuickChat>();
    quick._scroll = Widgets::MakeScrollView(canvas, "Lines");
    quick._messageField = Widgets::MakeInputField(canvas, "Field", "");
    quick.chatItemPrefab = line;
    quick.Launch();
    for (int i = 0; i < 15; ++i) quick.AddMessageToView({"Bob", std::to_string(i), "", Chat::MessageType::Default});
    EXPECT_EQ(quick.Count(), QuickChat::MAX_MESSAGES_COUNT);
    world.RunSeconds(25);
    EXPECT_EQ(quick.Count(), QuickChat::MAX_MESSAGES_COUNT - 2);
}

}  // namespace
}  // namespace game
