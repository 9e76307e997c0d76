#include <gmock/gmock.h>

#include <set>

#include "core/CustomGameplayTools.h"
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "support/TestRoom.h"

namespace game {
namespace {

using TarnwickOnline::NetCore;
using testing::ElementsAre;
using testing::IsEmpty;

class Lantern : public Component {
public:
    std::vector<std::string> heard;
    std::vector<std::string> Take() { return std::exchange(heard, {}); }

    void Blink() { heard.push_back("blink"); }
    void Set(bool on, int level) { heard.push_back((on ? "on " : "off ") + std::to_string(level)); }
    void Dim(float level) { heard.push_back("dim " + std::to_string(int(level * 100))); }
    void MoveTo(Vector3 place) { heard.push_back("to " + CustomGameplayTools::ToText(place)); }
    void Say(const std::string& text) { heard.push_back("says " + text); }
    void Leave() { transform.SetParent(nullptr); }
    void Break() { heard.push_back("broken"); }

    static MethodTable Methods() {
        return Component::Methods().With({{"Blink", &Lantern::Blink, Caller::Anybody},
                                          {"Set", &Lantern::Set, Caller::Anybody},
                                          {"Dim", &Lantern::Dim, Caller::Anybody},
                                          {"MoveTo", &Lantern::MoveTo, Caller::Anybody},
                                          {"Say", &Lantern::Say, Caller::Anybody},
                                          {"Leave", &Lantern::Leave, Caller::Anybody},
                                          {"Break", &Lantern::Break}});
    }
};

void Relay(std::string_view method, Lantern& lantern, const ValueList& args = {}, const Target& target = Target::All) {
    CustomGameplayTools::InvokeActionForAllGameTypes(method, &lantern, args, target);
}
template <ListedMethod M>
void Relay(M method, Lantern& lantern, const Arguments<M>& args = {}, const Target& target = Target::All) {
    CustomGameplayTools::InvokeActionForAllGameTypes(method, &lantern, args, target);
}

// Rooms put a shell round every object. It has the network view and passes calls on to the object inside.
const ResourceMaker<GameObject> shell("Network/TestLantern", [] {
    GameObject& root = GameObject::CreateTemplate("shell");
    root.AddComponent<NetworkView>();
    root.AddComponent<RealtimeAssetBundleHandler>();
    auto& lantern = GameObject::Create("lantern", &root.GetTransform()).AddComponent<Lantern>();
    GameObject::Create("candle", &lantern.transform).AddComponent<Lantern>();
    return &root;
});

struct Lanterns : TestRoom {
    explicit Lanterns(int players) : TestRoom(players) {
        for (int i = 0; i < players; ++i) GoOnline(i);
    }
    void GoOnline(int player) {
        auto as = As(player);
        GameObject::Create("core").AddComponent<NetCore>();
        NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    }
    Lantern& Of(int player) {
        auto as = As(player);
        return *FindComponent<Lantern>();
    }
};

TEST(Relay, CallsHereAndAtOnceWithoutARoom) {
    TestWorld world;
    auto& lantern = GameObject::Create("lantern").AddComponent<Lantern>();
    Relay("Blink", lantern);
    Relay(&Lantern::Set, lantern, {true, 3});
    Relay(&Lantern::Break, lantern);
    CustomGameplayTools::InvokeActionForAllGameTypes(&Lantern::Blink, nullptr);
    EXPECT_THAT(lantern.heard, ElementsAre("blink", "on 3", "broken"));
    EXPECT_TRUE(world.LogEntries().empty());
    Relay("blink", lantern);
    EXPECT_TRUE(world.Logged(LogKind::Warning, "Lantern lists no method blink"));
    EXPECT_EQ(lantern.heard.size(), 3);
}

TEST(Relay, ReachesTheSameObjectOfEveryPlayer) {
    Lanterns room(2);
    room.Join();
    {
        auto as = room.As(0);
        ASSERT_NE(Realtime().Instantiate("TestLantern", Vector3::Zero, Quaternion::Identity), nullptr);
    }
    room.Settle();
    {
        auto as = room.As(0);
        Lantern& mine = room.Of(0);
        Relay("Blink", mine);
        EXPECT_THAT(mine.Take(), ElementsAre("blink")) << "once, through the own receiver";
        Relay(&Lantern::Blink, mine, {}, Target::All.ViaServer());
        EXPECT_THAT(mine.Take(), IsEmpty()) << "it comes back by way of the server";
        Relay(&Lantern::Set, mine, {false, -2}, Target::Others);
        Relay(&Lantern::Dim, mine, {1}, Target::Others);
        Relay(&Lantern::MoveTo, mine, {Vector3(1.5f, 0, -2.254f)}, Target::Others);
        for (const char* text : {"12", "True", "(a, b, c)", "Grüße"}) Relay("Say", mine, {text}, Target::Others);
        Relay("Blink", mine, {}, Target::Host);
    }
    room.Settle();
    EXPECT_THAT(room.Of(0).Take(), ElementsAre("blink", "blink"));
    EXPECT_THAT(room.Of(1).Take(), ElementsAre("blink", "blink", "off -2", "dim 100", "to (1.50, 0.00, -2.25)",
                                               "says 12", "says True", "says (a, b, c)", "says Grüße"));

    {
        auto as = room.As(1);
        Relay("Break", room.Of(1), {}, Target::Others);  // other devices may not call this method
        Relay("Sing", room.Of(1), {}, Target::Others);
        Relay("Dim", room.Of(1), {"bright"}, Target::Others);
        Relay("Say", room.Of(1), {"hello"}, Target::All.Buffered());
    }
    room.Settle();
    EXPECT_THAT(room.Of(0).Take(), ElementsAre("says hello"));
    EXPECT_TRUE(room[0].Logged(LogKind::Error, "Dim"));
    EXPECT_TRUE(room[0].Logged(LogKind::Warning, "Lantern::Break was not called for player 2"));
    EXPECT_TRUE(room[0].Logged(LogKind::Warning, "lantern lists no method Sing, which player 2 asks for"));

    {
        auto as = room.As(1);
        const int id = ViewOf(room.Of(1).gameObject)->Id();
        NetworkView& view = *Realtime().FindView(id);
        EXPECT_TRUE(CustomGameplayTools::FindObjectByViewID<RealtimeAssetBundleHandler>(id));
        EXPECT_FALSE(CustomGameplayTools::FindObjectByViewID<Lantern>(id));
        EXPECT_FALSE(CustomGameplayTools::FindObjectByViewID<Lantern>(99));
        EXPECT_TRUE(room[1].Logged(LogKind::Warning, "Component: Lantern, on object with viewID"));
        CustomGameplayTools::ChangeOwnerToLocalPlayer(view);
        room.Settle();
        EXPECT_TRUE(view.IsMine());
    }

    {
        auto as = room.As(0);
        Lantern& lantern = room.Of(0);
        auto& candle = *lantern.transform.Child(0).GetComponent<Lantern>();
        for (int level : {1, 2}) Relay("Set", lantern, {true, level}, Target::All.LatestOnly());
        for (int level : {3, 4}) Relay("Set", candle, {true, level}, Target::All.LatestOnly());
    }
    room.Settle();

    const int late = room.AddPlayer();
    room.GoOnline(late);
    room.Join();
    room.Settle();
    EXPECT_THAT(room.Of(late).Take(), ElementsAre("says hello", "on 2", "on 4")) << "stored for those who come later";
}

TEST(Relay, ReachesAllOfAShellWhenACallTakesThemOut) {
    TestWorld world;
    auto& shell = GameObject::Create("shell").AddComponent<RealtimeAssetBundleHandler>();
    for (int i = 0; i < 3; ++i) GameObject::Create("lantern", &shell.transform).AddComponent<Lantern>();
    shell.SendRpcToChild("Leave", {}, {});
    EXPECT_EQ(shell.transform.ChildCount(), 0);
}

// A call that passes the member function itself is sent under the name that lists it, and that name decides who may
// call it. With two names it would be unclear which one is sent.
TEST(Relay, HasOneNameForEachMethod) {
    TestWorld world;
    for (const char* scene : {"MainGameplay", "MainGameplay_Online"}) GetScenes().LoadNow(scene, SceneMode::Added);
    std::set<const ComponentType*> types;
    const auto visit = [&](const GameObject& root) {
        for (const Component* part : root.GetComponentsInChildren<Component>(true)) types.insert(&part->Type());
    };
    for (const Scene* scene : GetScenes().Loaded())
        for (const Transform* root : scene->Roots()) visit(root->gameObject);
    for (const GameObject* original : Resources().LoadAll<GameObject>()) visit(*original);
    EXPECT_GT(types.size(), 300);
    for (const ComponentType* type : types)
        for (const Method& a : type->methods.All())
            for (const Method& b : type->methods.All())
                EXPECT_FALSE(a.pointer == b.pointer && a.name < b.name &&
                             (a.caller != Caller::NoPeer || b.caller != Caller::NoPeer))
                    << type->name << " lists " << a.name << " as " << b.name << ", too";
}

TEST(CustomGameplayTools, ReadsWhatItWrites) {
    using Tools = CustomGameplayTools;
    for (const char* text : {"(1.00, 2.00, 3.00)", "1,2,3", " ( 1 , 2 , 3 ) "})
        EXPECT_EQ(Tools::StringToVector3(text), Vector3(1, 2, 3)) << text;
    const Quaternion turn = Quaternion::Euler({10, 20, 30});
    EXPECT_EQ(Tools::StringToQuaternion(Tools::ToText(turn)), turn);
    for (const char* text : {"1, 2", "1, 2, 3, 4", "1, 2, x", "1, 2, ", "", "1, 2, nan"})
        EXPECT_THROW(Tools::StringToVector3(text), std::invalid_argument) << text;

    EXPECT_EQ(Tools::StringToColor("RED"), Color::Red);
    EXPECT_EQ(Tools::StringToColor("blue"), Color::Black);
    EXPECT_EQ(Tools::ColorToString(Color::Green), "green");
    EXPECT_EQ(Tools::ColorToString(Color::Black), "");
}

}  // namespace
}  // namespace game
