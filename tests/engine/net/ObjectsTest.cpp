#include <gmock/gmock.h>

#include "engine/base/Clock.h"
#include "engine/base/Scenes.h"
#include "engine/net/Network.h"
#include "engine/net/PoseSmoother.h"
#include "support/BareClient.h"
#include "support/NetworkClock.h"
#include "support/TestRoom.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Logs the calls that reach it, and streams a number.
class Box : public NetworkComponent, public Streamed, public NetworkInstantiated {
public:
    std::vector<std::string> heard;
    std::vector<std::string> Take() { return std::exchange(heard, {}); }
    int charge = 0;
    std::string atWake;

    void Wake() override {
        atWake = std::to_string(View().Creator()) + "/" + std::to_string(View().Owner());
        for (auto& each : View().InstantiationData()) atWake += " " + *each.To<std::string>();
    }
    void OnNetworkInstantiated(NetworkView& view) override {
        heard.push_back("instantiated" + std::string(view.IsMine() ? " mine" : ""));
    }
    void Stream(NetworkStream& stream) override { stream.Sync(charge); }

    void Add(int number, const CallInfo& info) {
        heard.push_back(std::to_string(number) + " from " + std::to_string(info.sender) +
                        (info.fromHost ? " host" : "") + (info.fromOwner ? " owner" : "") +
                        (info.replayed ? " replayed" : ""));
    }
    void AddText(const std::string& text) { heard.push_back("text " + text); }
    void Greet(Player* player) { heard.push_back("greets " + (player ? player->Nickname() : "nobody")); }
    void Lock() { heard.push_back("locked"); }

    static MethodTable Methods() {
        return NetworkComponent::Methods().With({{"Add", &Box::Add, Caller::Anybody},
                                                 {"Add", &Box::AddText, Caller::Anybody},
                                                 {"Greet", &Box::Greet, Caller::Anybody},
                                                 {"Lock", &Box::Lock, Caller::Owner}});
    }
};

// A component on a child of the view's object.
class Lid : public Component, public Streamed {
public:
    float angle = 0;
    bool broken = false;
    int opened = 0;
    void Stream(NetworkStream& stream) override {
        if (stream.IsWriting() && broken)
            stream.Write("not an angle");
        else
            stream.Sync(angle);
    }
    void Open() { ++opened; }
    static MethodTable Methods() { return Component::Methods().With({{"Open", &Lid::Open, Caller::Anybody}}); }
};

// Newer versions of the game also stream its limit.
class Gauge : public Component, public Streamed {
public:
    int level = 0, limit = 0;
    bool isNewer = false;
    void Stream(NetworkStream& stream) override {
        stream.Sync(level);
        if (!isNewer) return;
        if (stream.IsWriting())
            stream.Write(limit);
        else
            limit = stream.ReadOr(100);
    }
};

// Streams a place that changes in every frame.
struct Ball : NetworkComponent, Streamed {
    Vector3 place;
    void Stream(NetworkStream& stream) override {
        stream.Sync(place);
        stream.Sync(place);
    }
};

void AddBalls(TestRoom& room, int player) {
    auto as = room.As(player);
    auto& object = GameObject::CreateTemplate("ball");
    object.AddComponent<NetworkView>();
    object.AddComponent<Ball>();
    Realtime().findTemplate = [&object](std::string_view) { return &object; };
}

// A view that belongs to the scene, and so stands in every world under the same id.
constexpr int sceneView = 7;
const SceneBuilder boxScene("NetworkBoxes", 0, "boxes", [](Scene&) {
    auto& object = GameObject::Create("box");
    object.AddComponent<NetworkView>().SetId(sceneView);
    object.AddComponent<Box>();
});

const SceneBuilder groundScene("NetworkGround", 0, "ground", [](Scene&) {});

void AddTemplate(TestRoom& room, int player) {
    auto as = room.As(player);
    auto& object = GameObject::CreateTemplate("box");
    object.AddComponent<NetworkView>();
    object.AddComponent<Box>();
    auto& lid = GameObject::Create("lid", &object.GetTransform());
    lid.AddComponent<Lid>();
    lid.AddComponent<Gauge>();
    Realtime().findTemplate = [&object](std::string_view name) { return name == "Box" ? &object : nullptr; };
}

struct Boxes : TestRoom {
    explicit Boxes(int players) : TestRoom(players) {
        for (int i = 0; i < players; ++i) AddTemplate(*this, i);
    }
    // The player's copy of an object, or null if there is none.
    template <class T = Box> T* Copy(int player, int view) {
        auto as = As(player);
        NetworkView* found = Realtime().FindView(view);
        return found ? found->gameObject.GetComponentInChildren<T>(true) : nullptr;
    }
    NetworkView& View(int player, int view) { return *Client(player).FindView(view); }
    int Instantiate(int player, const ValueList& data = {}) {
        auto as = As(player);
        return Realtime().Instantiate("Box", Vector3(1, 2, 3), Quaternion(), data)->GetComponent<NetworkView>()->Id();
    }
};

}  // namespace

TEST(NetworkObjects, ReplayTheirStoredCallsBeforeLiveOnes) {
    Boxes room(2);
    room.Join();
    const int box = room.Instantiate(1, {"red"});
    {
        auto as = room.As(1);
        auto& view = room.View(1, box);
        view.Call("Add", Target::All.Buffered(), 1);
        // Has arrived at the sender before the next call.
        EXPECT_THAT(room.Copy(1, box)->Take(), ElementsAre("instantiated mine", "1 from 2 owner"));
        view.Call("Add", Target::All, 2);
        view.Call("Add", Target::All.LatestOnly(), 3);
        view.Call("Add", Target::Others.Buffered(), 4);
        view.Call("Add", Target::All.LatestOnly(), 5);
        view.Call("Add", Target::All.LatestOnly("door"), 6);
        view.Call("Add", Target::All.LatestOnly("lamp"), 7);
        view.Call("Add", Target::All.LatestOnly("door"), 8);
    }
    room.Settle();
    EXPECT_THAT(room.Copy(0, box)->Take(),
                ElementsAre("instantiated", "1 from 2 owner", "2 from 2 owner", "3 from 2 owner", "4 from 2 owner",
                            "5 from 2 owner", "6 from 2 owner", "7 from 2 owner", "8 from 2 owner"));
    EXPECT_EQ(room.Copy(0, box)->atWake, "2/2 red");
    EXPECT_EQ(room.Copy(0, box)->transform.Position(), Vector3(1, 2, 3));

    // A newcomer loads his scenes in OnJoinedRoom. Until they are loaded his message queue is paused.
    const int late = room.AddPlayer();
    AddTemplate(room, late);
    room.Connect(late);
    struct Loader : Component, RealtimeListener {
        void OnJoinedRoom() override {
            Realtime().LoadScene("NetworkGround");
            Realtime().LoadScene("NetworkBoxes", SceneMode::Added);
        }
    };
    {
        auto as = room.As(late);
        GameObject::Create("loader").AddComponent<Loader>();
        Realtime().JoinRoom("room");
    }
    ASSERT_TRUE(room.RunUntil([&] { return room.Client(late).InRoom(); }));
    EXPECT_TRUE(room.Client(late).IsQueuePaused());
    EXPECT_EQ(room.Copy(late, box), nullptr);
    {
        auto as = room.As(0);  // the host calls a method while the newcomer loads
        room.View(0, box).Call("Add", Target::All, 6);
    }
    ASSERT_TRUE(room.RunUntil([&] { return !room.Client(late).IsQueuePaused(); }));
    EXPECT_NE(room.Copy(late, sceneView), nullptr);  // the last scene is loaded, too
    room.Settle();
    ASSERT_NE(room.Copy(late, box), nullptr);
    EXPECT_EQ(room.Copy(late, box)->gameObject.GetScene().Name(), "NetworkGround");
    EXPECT_THAT(
        room.Copy(late, box)->heard,
        ElementsAre("instantiated", "1 from 2 owner replayed", "4 from 2 owner replayed", "5 from 2 owner replayed",
                    "7 from 2 owner replayed", "8 from 2 owner replayed", "6 from 1 host"));

    {
        auto as = room.As(1);
        Realtime().ForgetMyStoredCalls();
        Realtime().LeaveRoom();
    }
    room.Settle();
    const int later = room.AddPlayer();
    AddTemplate(room, later);
    room.Join();
    // The object outlives the player who made it.
    EXPECT_THAT(room.Copy(later, box)->heard, ElementsAre("instantiated"));
    EXPECT_EQ(room.View(later, box).Owner(), 2);
}

TEST(NetworkObjects, ReceiveCallsAsTheTargetSays) {
    Boxes room(3);
    room.Join();
    const int box = room.Instantiate(0);
    room.Settle();
    const struct {
        Target target;
        std::vector<int> atOnce, later;
    } cases[] = {{Target::All, {1}, {0, 1, 2}}, {Target::All.ViaServer(), {}, {0, 1, 2}},
                 {Target::Others, {}, {0, 2}},  {Target::Host, {}, {0}},
                 {Target({3}), {}, {2}},        {*room.Client(1).CurrentRoom()->Find(1), {}, {0}}};
    int number = 0;
    for (auto& each : cases) {
        auto whoHeard = [&] {
            std::vector<int> who;
            for (int i = 0; i < 3; ++i)
                if (!room.Copy(i, box)->heard.empty()) who.push_back(i);
            return who;
        };
        for (int i = 0; i < 3; ++i) room.Copy(i, box)->Take();
        auto as = room.As(1);
        EXPECT_TRUE(room.View(1, box).Call("Add", each.target, ++number));
        EXPECT_EQ(whoHeard(), each.atOnce) << number;
        room.Settle();
        EXPECT_EQ(whoHeard(), each.later) << number;
        for (int i : each.later) EXPECT_THAT(room.Copy(i, box)->heard, ElementsAre(std::to_string(number) + " from 2"));
    }

    for (int i = 0; i < 3; ++i) room.Copy(i, box)->Take();
    {
        auto as = room.As(1);
        NetworkView& view = room.View(1, box);
        view.Call("Add", Target::Others, "by type");
        view.Call("Greet", Target::Others, Realtime().Me());
        view.Call("Open", Target::Others);  // only the lid lists this method
        view.Call("Lock", Target::Others);  // the caller doesn't own the object
        view.Call("Burn", Target::Others);  // no such method
        view.Call("Add", Target::Others, Vector3());
    }
    room.Settle();
    EXPECT_THAT(room.Copy(0, box)->heard, ElementsAre("text by type", "greets Player 1"));
    EXPECT_EQ(room.Copy<Lid>(0, box)->opened, 1);
    for (const char* text : {"Lock was not called for player 2: he may not", "no method Burn", "do not fit"})
        EXPECT_TRUE(room[0].Logged(LogKind::Warning, text)) << text;
    {
        auto as = room.As(0);
        room.View(0, box).Call("Lock", Target::Others);
    }
    room.Settle();
    EXPECT_EQ(room.Copy(2, box)->heard.back(), "locked");
}

TEST(NetworkObjects, ChangeHandsInOneOrderForAll) {
    Boxes room(3);
    struct Witness : Component, RealtimeListener {
        std::vector<std::string> heard;
        void OnOwnershipAsked(NetworkView&, Player& by) override { heard.push_back("asked by " + by.Nickname()); }
        void OnOwnershipPassed(NetworkView& view, int before) override {
            heard.push_back(std::to_string(before) + " to " + std::to_string(view.Owner()));
        }
        void OnOwnershipFailed(int) override { heard.push_back("failed"); }
    };
    Witness* witnesses[3];
    for (int i = 0; i < 3; ++i) {
        auto as = room.As(i);
        witnesses[i] = &GameObject::Create("witness").AddComponent<Witness>();
    }
    room.Join();
    const int box = room.Instantiate(0);
    room.Settle();
    // Both players take the object at once, while its owner still makes a call that only owners may make.
    for (int i = 1; i < 3; ++i) {
        auto as = room.As(i);
        EXPECT_TRUE(room.View(i, box).TakeOwnership());
    }
    {
        auto as = room.As(0);
        room.View(0, box).Call("Lock", Target::Others);
    }
    room.Settle();
    EXPECT_THAT(witnesses[0]->heard, ElementsAre("asked by Player 1", "1 to 2", "2 to 3"));
    EXPECT_THAT(witnesses[1]->heard, ElementsAre("1 to 2", "asked by Player 2", "2 to 3"));
    EXPECT_THAT(witnesses[2]->heard, ElementsAre("1 to 2", "2 to 3"));
    for (int i = 0; i < 3; ++i) {
        auto as = room.As(i);
        EXPECT_EQ(room.View(i, box).IsMine(), i == 2);
        EXPECT_EQ(room.View(i, box).Creator(), 1);
    }
    const int late = room.AddPlayer();
    AddTemplate(room, late);
    room.Join();
    EXPECT_EQ(room.View(late, box).Owner(), 3);

    // When the last owner leaves, the host owns the object before anybody is told that the player left.
    struct Heir : Component, RealtimeListener {
        bool hadIt = false;
        int view = 0;
        void OnPlayerLeft(Player&) override { hadIt = Realtime().FindView(view)->IsMine(); }
    };
    Heir* heir;
    {
        auto as = room.As(0);
        heir = &GameObject::Create("heir").AddComponent<Heir>();
        heir->view = box;
    }
    {
        auto as = room.As(2);
        Realtime().LeaveRoom();
    }
    room.Settle();
    EXPECT_TRUE(heir->hadIt);
    {
        auto as = room.As(0);
        room.Copy(1, box)->Take();
        room.View(0, box).Call("Add", Target::Others, 0);
    }
    room.Settle();
    EXPECT_THAT(room.Copy(1, box)->heard, ElementsAre("0 from 1 host owner"));
    {
        auto as = room.As(0);
        room.View(0, box).SetOwnerHere(1);
        room.Copy(1, box)->Take();
        room.View(0, box).Call("Add", Target::Others, 1);
    }
    room.Settle();
    EXPECT_EQ(room.View(1, box).Owner(), 3);
    EXPECT_THAT(room.Copy(1, box)->heard, ElementsAre("1 from 1 host owner"));

    // A player takes an object that the host has just destroyed.
    {
        auto as = room.As(0);
        EXPECT_TRUE(Realtime().DestroyForAll(room.View(0, box).gameObject));
        Realtime().SendNow();
    }
    {
        auto as = room.As(1);
        witnesses[1]->heard.clear();
        room.View(1, box).TakeOwnership();
    }
    room.Settle();
    EXPECT_THAT(witnesses[1]->heard, ElementsAre("failed"));
    EXPECT_EQ(room.Copy(1, box), nullptr);
}

TEST(NetworkObjects, AreDestroyedForAllByTheirControllerOrTheHost) {
    Boxes room(3);
    room.Join();
    int own = room.Instantiate(1), others = room.Instantiate(2);
    int ofRoom;
    {
        auto as = room.As(2);
        ofRoom = Realtime().InstantiateForRoom("Box", {}, {})->GetComponent<NetworkView>()->Id();
    }
    room.Settle();
    EXPECT_EQ(room.View(1, ofRoom).Owner(), 0);
    {
        auto as = room.As(0);
        EXPECT_TRUE(room.View(0, ofRoom).IsMine());  // the host controls what belongs to the room
    }
    {
        auto as = room.As(1);
        EXPECT_FALSE(Realtime().DestroyForAll(room.View(1, others).gameObject));
        EXPECT_FALSE(Realtime().DestroyForAll(room.View(1, ofRoom).gameObject));
        GameObject& object = room.View(1, own).gameObject;
        EXPECT_TRUE(Realtime().DestroyForAll(object));
        EXPECT_TRUE(Realtime().DestroyForAll(object));  // a second call does no harm
        Destroy(room.View(1, others).gameObject);       // destroys only the copy on this device
    }
    room.Settle();
    for (int i = 0; i < 3; ++i) EXPECT_EQ(room.Copy(i, own), nullptr);
    EXPECT_EQ(room.Copy(1, others), nullptr);
    EXPECT_NE(room.Copy(0, others), nullptr);
    {
        auto as = room.As(2);
        Realtime().LeaveRoom();
    }
    room.Settle();
    EXPECT_NE(room.Copy(0, others), nullptr);
    {
        auto as = room.As(0);
        EXPECT_TRUE(Realtime().DestroyObjectsOf(3));  // player 3 has left
    }
    room.Settle();
    const int late = room.AddPlayer();
    room.Join();
    for (int i : {0, 1, late}) EXPECT_THAT(room.Client(i).Views(), IsEmpty()) << i;
}

TEST(NetworkObjects, GetTheIdsOfDestroyedOnesWhenAllAreUsed) {
    TestRoom room(2);
    for (int player : {0, 1}) {  // an object that takes as many ids as any may
        auto as = room.As(player);
        auto& crowd = GameObject::CreateTemplate("crowd");
        crowd.AddComponent<NetworkView>();
        for (int i = 1; i < protocol::viewsPerObject; ++i)
            GameObject::Create("one", &crowd.GetTransform()).AddComponent<NetworkView>();
        Realtime().findTemplate = [&crowd](std::string_view) { return &crowd; };
    }
    room.Join();
    constexpr int all = protocol::viewsPerPlayer / protocol::viewsPerObject;
    int first = 0, last = 0;
    for (int i = 0; i <= all + 1; ++i) {
        auto as = room.As(1);
        GameObject* made = Realtime().Instantiate("crowd", {}, {});
        ASSERT_TRUE(made) << i;
        last = made->GetComponent<NetworkView>()->Id();
        if (i == 0) first = last;
        // The room keeps the next two, so the server refuses to give their ids again.
        if (i == 1) Destroy(*made);
        if (i == 2)
            for (auto* view : made->GetComponentsInChildren<NetworkView>())
                view->PassTo(Realtime().CurrentRoom()->Host());
        if (i > 1 && i < all) Realtime().DestroyForAll(*made);
        room.Step();
    }
    room.Settle();
    EXPECT_GT(last, first);
    for (int player : {0, 1}) {
        EXPECT_TRUE(room.Client(player).InRoom());
        for (int view : {first, last}) EXPECT_TRUE(room.Client(player).FindView(view)) << player;
    }
}

TEST(NetworkObjects, OfASceneGetTheirMessagesOnceItIsLoaded) {
    Boxes room(2);
    auto load = [&](int player) {
        auto as = room.As(player);
        GetScenes().LoadNow("NetworkBoxes");
    };
    load(0);
    {
        auto as = room.As(0);
        EXPECT_TRUE(room.View(0, sceneView).IsMine());  // everything is one's own outside a room
        room.View(0, sceneView).Call("Add", Target::All, 0);
        EXPECT_THAT(room.Copy(0, sceneView)->Take(), ElementsAre("0 from 0"));
    }
    room.Join();
    {
        auto as = room.As(0);
        auto& view = room.View(0, sceneView);
        view.Call("Add", Target::Others, 1);
        view.Call("Add", Target::Others, 2);
        room.Copy(0, sceneView)->charge = 5;
    }
    room.Settle();
    load(1);
    room.Settle();
    EXPECT_THAT(room.Copy(1, sceneView)->heard, ElementsAre("1 from 1 host owner", "2 from 1 host owner"));
    EXPECT_EQ(room.Copy(1, sceneView)->charge, 5);
    // Objects of a scene that were destroyed for all are also missing for players who join later.
    {
        auto as = room.As(0);
        Realtime().DestroyForAll(room.View(0, sceneView).gameObject);
    }
    const int late = room.AddPlayer();
    room.Join();
    load(late);
    room.Settle();
    for (int i = 0; i < 3; ++i) EXPECT_EQ(room.Copy(i, sceneView), nullptr) << i;
}

// A player may place hundreds of things at once. The others' games must not stall while building them, and what another
// player places meanwhile must not wait until all of them are built.
TEST(NetworkObjects, AreBuiltOverSeveralFrames) {
    Boxes room(3);
    room.Join();
    room.Client(0).objectsPerFrame = 10;  // a box with its lid counts as two
    const int newest = room.Instantiate(1);
    std::vector<int> many;
    for (int i = 0; i < 100; ++i) many.push_back(room.Instantiate(1));
    {
        auto as = room.As(1);
        for (int view : {newest, many.back()}) room.View(1, view).Call("Add", Target::Others.Buffered(), 7);
        room.Copy(1, many.back())->charge = 5;
        Realtime().DestroyForAll(room.View(1, many[50]).gameObject);
        room.View(1, many[60]).PassTo(*Realtime().CurrentRoom()->Find(3));
    }
    const int single = room.Instantiate(2);
    auto count = [&] {
        int there = 0;
        for (int view : many) there += room.Copy(0, view) != nullptr;
        return there;
    };
    ASSERT_TRUE(room.RunUntil([&] { return count() > 0; }));
    int frames = 0, before = 0, singleAt = -1;
    for (; count() < 99 && frames < 100; ++frames) {
        EXPECT_LE(count() - before, 5);
        before = count();
        if (singleAt < 0 && room.Copy(0, single)) singleAt = frames;
        room.Step();
    }
    EXPECT_NEAR(frames, 20, 4);
    EXPECT_GE(singleAt, 0);
    EXPECT_LT(singleAt, 5) << "the senders take turns";
    room.Settle();
    EXPECT_EQ(room.Copy(0, many[50]), nullptr);
    EXPECT_EQ(room.View(0, many[60]).Owner(), 3);
    for (int view : {newest, many.back()})
        EXPECT_THAT(room.Copy(0, view)->heard, ElementsAre("instantiated", "7 from 2 owner"));
    EXPECT_EQ(room.Copy(0, many.back())->charge, 5);

    // Behind a loading screen everything is built at once.
    const int late = room.AddPlayer();
    AddTemplate(room, late);
    room.Client(late).objectsPerFrame = 1;
    room.Client(late).isHidden = [] { return true; };
    room.Join();
    EXPECT_NE(room.Copy(late, many.back()), nullptr);
}

// The host has 2,000 moving things and a bad line, while players come and go. He must never send more than the server
// allows, and each newcomer soon sees nearly all things move.
TEST(NetworkObjects, OfAHostWithMuchToTellAreSeenByAll) {
    constexpr int things = 2000;
    TestRoom room(1);
    auto as = room.As(0);
    AddBalls(room, 0);
    room.SetLine(0, 0.15, 0, 0.1);
    room.Join();
    std::vector<Ball*> balls;
    for (int i = 0; i < things; ++i) balls.push_back(Realtime().Instantiate("ball", {}, {})->GetComponent<Ball>());
    room.RunSeconds(3);

    for (int newcomer = 0; newcomer < 4; ++newcomer) {  // a newcomer every six seconds
        BareClient guest([&] { room.Step(); });
        guest.Connect(room.Server().Port());
        guest.Login("newcomer " + std::to_string(newcomer));
        ASSERT_GT(guest.Enter(guest.Join("room")), 0);
        std::set<int> placed, seen;
        double seenAt = 0, longestWait = 0, saidAt = -1;
        for (int frame = 0; frame < 360 || (seenAt == 0 && frame < 1200); ++frame) {
            for (Ball* ball : balls) ball->place.x += 0.1f;
            if (saidAt < 0) {
                Realtime().RaiseEvent(1, "word");
                saidAt = frame;
            }
            room.Step();
            guest.Receive();
            for (auto& message : guest.received) {
                WireReader reader(message);
                const auto kind = protocol::FromRoom(reader.Byte());
                if (kind == protocol::FromRoom::Event) {
                    longestWait = std::max(longestWait, frame - saidAt);
                    saidAt = -1;
                } else if (kind == protocol::FromRoom::Instantiated) {
                    reader.Whole();
                    placed.insert(int(reader.Whole()));
                } else if (kind == protocol::FromRoom::Stream) {
                    reader.Whole();
                    reader.Double();
                    seen.insert(int(reader.Whole()));
                }
            }
            guest.received.clear();
            // 99%, as a few states are lost several times in a row
            if (seenAt == 0 && seen.size() > things * 0.99) seenAt = frame / 60.0;
        }
        EXPECT_EQ(placed.size(), size_t(things));
        EXPECT_GT(seenAt, 0) << seen.size();
        EXPECT_LT(longestWait / 60, 1.2) << "words come first, though a lost one comes later";
    }
    EXPECT_TRUE(Realtime().InRoom());
}

// Hundreds of things move, and the player's line is too slow to tell it all. His words must not wait behind that. He
// says as much as usual if saying less would not help: others in his house fill the line, or it loses packets.
TEST(NetworkObjects, LeaveWordsTheirPlaceOnASlowLine) {
    TestRoom room(1);
    auto as = room.As(0);
    AddBalls(room, 0);
    room.Join();
    LineQuality& line = room[0].Module<Network>().line;
    std::vector<Ball*> balls;
    for (int i = 0; i < 500; ++i) balls.push_back(Realtime().Instantiate("ball", {}, {})->GetComponent<Ball>());
    BareClient guest([&] { room.Step(); });
    guest.Connect(room.Server().Port());
    guest.Login("guest");
    ASSERT_GT(guest.Enter(guest.Join("room")), 0);

    struct Heard {
        double bytes = 0, longestWait = 0;  // a second; seconds
    };
    NetworkClock clock;
    const auto listen = [&](int seconds) {
        Heard heard;
        for (int frame = 0; frame < seconds * 60; ++frame) {
            for (Ball* ball : balls) ball->place.x += 0.1f;
            if (frame % 20 == 0) Realtime().RaiseEvent(1, Time().RealNow());
            clock.Add(1000.0 / 60);
            room.Step();
            guest.Receive();
            for (auto& message : guest.received) {
                WireReader reader(message);
                const auto kind = protocol::FromRoom(reader.Byte());
                if (kind == protocol::FromRoom::Stream) heard.bytes += double(message.size()) / seconds;
                if (kind != protocol::FromRoom::Event) continue;
                reader.Byte();
                reader.Whole();
                heard.longestWait = std::max(heard.longestWait, Time().RealNow() - *reader.Value().To<double>());
            }
            guest.received.clear();
        }
        return heard;
    };
    listen(5);
    const Heard usual = listen(5);

    line.upload = 0.6 * usual.bytes;
    listen(15);
    const Heard slow = listen(20);
    EXPECT_LT(slow.longestWait, 0.4);
    EXPECT_GT(slow.bytes, 0.7 * line.upload);

    line.upload = 0;
    line.delay = 0.4;
    listen(40);
    EXPECT_GT(listen(10).bytes, 0.9 * usual.bytes);
    line.delay = 0.05;
    line.loss = 0.05;
    listen(40);
    EXPECT_GT(listen(30).bytes, 0.85 * usual.bytes);
}

// A new owner sends everybody the state of his object. Events must still arrive in time while a guest hands a thousand
// objects to and fro.
TEST(NetworkObjects, ThatAreHandedToAndFroDrownOutNobody) {
    constexpr int things = 1000;
    struct Ear : Component {
        int heard = 0;
        void Wake() override { Realtime().Receive(1, Caller::Anybody, *this, &Ear::Hear); }
        void Hear(const RoomEvent&) { ++heard; }
    };
    TestRoom room(2);
    for (int player : {0, 1}) AddBalls(room, player);
    room.Join();
    Ear* ear;
    {
        auto as = room.As(1);
        ear = &GameObject::Create("ear").AddComponent<Ear>();
    }
    BareClient enemy([&] { room.Step(); }, "127.0.0.2");
    enemy.Connect(room.Server().Port());
    enemy.Login("enemy");
    const int number = enemy.Enter(enemy.Join("room"));
    for (int i = 0; i < things; ++i) enemy.Say(InstantiateMessage(number * protocol::viewsPerPlayer + 1 + i));
    room.RunSeconds(1);
    int longest = 0;
    for (int turn = 0; turn < 20; ++turn) {
        for (int i = 0; i < things; ++i)
            enemy.Say(OwnMessage(number * protocol::viewsPerPlayer + 1 + i, turn % 2 ? number : 1));
        {
            auto as = room.As(0);
            Realtime().RaiseEvent(1, "word");
        }
        const int before = ear->heard;
        int frames = 0;
        for (; frames < 200 && ear->heard == before; ++frames) room.Step(), enemy.Receive();
        longest = std::max(longest, frames);
        enemy.received.clear();
    }
    EXPECT_LE(longest, 15) << "a quarter of a second";
    EXPECT_EQ(ear->heard, 20);
}

TEST(NetworkObjects, StreamTheirStateComponentByComponent) {
    Boxes room(3);
    room.Join();
    const int box = room.Instantiate(0);
    room.Settle();
    room.Copy(0, box)->charge = 3;
    room.Copy<Lid>(0, box)->angle = 0.5f;
    room.Copy<Gauge>(0, box)->level = 8;
    {
        auto as = room.As(2);
        DestroyNow(*room.Copy<Lid>(2, box));  // leaves this device without one of the streamed components
    }
    room.Settle();
    EXPECT_EQ(room.Copy(1, box)->charge, 3);
    EXPECT_EQ(room.Copy<Lid>(1, box)->angle, 0.5f);
    for (int i : {1, 2}) EXPECT_EQ(room.Copy<Gauge>(i, box)->level, 8);

    room.Copy<Lid>(0, box)->broken = true;
    room.Copy<Gauge>(0, box)->level = 9;
    room.Settle();
    EXPECT_EQ(room.Copy<Lid>(1, box)->angle, 0.5f);
    EXPECT_EQ(room.Copy<Gauge>(1, box)->level, 9);
    EXPECT_TRUE(room[1].Logged(LogKind::Warning, "the state of a Lid was skipped"));

    // The state of a resting object is sent again only when a newcomer enters.
    room.Copy(1, box)->charge = -1;
    room.RunSeconds(2);
    EXPECT_EQ(room.Copy(1, box)->charge, -1);
    const int late = room.AddPlayer();
    AddTemplate(room, late);
    room.Join();
    EXPECT_EQ(room.Copy(late, box)->charge, 3);

    room.View(0, box).streaming = false;
    room.Copy(0, box)->charge = 4;
    room.Settle();
    EXPECT_EQ(room.Copy(1, box)->charge, 3);
    room.View(0, box).streaming = true;
    room.Settle();
    EXPECT_EQ(room.Copy(1, box)->charge, 4);
}

TEST(NetworkObjects, StreamNewValuesPastOlderVersionsOfTheGame) {
    Boxes room(3);
    room.Join();
    const int box = room.Instantiate(0);
    room.Settle();
    room.Copy<Gauge>(1, box)->isNewer = true;
    room.Copy<Gauge>(0, box)->level = 5;
    room.Settle();
    EXPECT_EQ(room.Copy<Gauge>(1, box)->level, 5);
    EXPECT_EQ(room.Copy<Gauge>(1, box)->limit, 100);

    room.Copy<Gauge>(0, box)->isNewer = true;
    room.Copy<Gauge>(0, box)->level = 6;
    room.Copy<Gauge>(0, box)->limit = 7;
    room.Settle();
    for (int i : {1, 2}) EXPECT_EQ(room.Copy<Gauge>(i, box)->level, 6);
    EXPECT_EQ(room.Copy<Gauge>(1, box)->limit, 7);
}

TEST(NetworkObjects, MoveSmoothlyOnOtherDevices) {
    class Cart : public NetworkComponent, public Streamed {
    public:
        PoseSmoother smoother;
        void Stream(NetworkStream& stream) override { smoother.Stream(stream, transform); }
        void Update() override {
            if (View().IsMine())
                transform.Translate({Time().Delta(), 0, 0});
            else
                smoother.Step(transform, Time().Delta());
        }
    };
    TestRoom room(2);
    Transform* carts[2];
    for (int i = 0; i < 2; ++i) {
        auto as = room.As(i);
        auto& object = GameObject::Create("cart");
        object.AddComponent<Cart>();
        object.AddComponent<NetworkView>().SetId(3);
        carts[i] = &object.GetTransform();
    }
    room.Join();
    room.RunSeconds(1);
    for (int i = 0; i < 60; ++i) {
        const float before = carts[1]->Position().x;
        room.Step();
        EXPECT_NEAR(carts[1]->Position().x - before, 1 / 60.0f, 0.013f);
        EXPECT_NEAR(carts[1]->Position().x, carts[0]->Position().x, 0.35f);
    }
}

TEST(NetworkEvents, ReachWhomTheyAreFor) {
    TestRoom room(3);
    struct Ear : Component {
        std::vector<std::string> heard;
        void Wake() override {
            for (uint8_t code = 91; code <= 95; ++code) Realtime().Receive(code, Caller::Anybody, *this, &Ear::Hear);
            Realtime().Receive(96, Caller::Host, *this, &Ear::Hear);
            Realtime().Receive(97, Caller::Owner, *this, &Ear::Hear);
            Realtime().Receive(97, Caller::Host, *this, &Ear::Hear);
        }
        void Hear(const RoomEvent& event) {
            heard.push_back(std::to_string(event.code) + " from " + std::to_string(event.sender) + ": " +
                            event.data.To<std::string>().value_or("?"));
        }
    };
    Ear* ears[3];
    for (int i = 0; i < 3; ++i) {
        auto as = room.As(i);
        ears[i] = &GameObject::Create("ear").AddComponent<Ear>();
        EXPECT_FALSE(Realtime().RaiseEvent(1, "nobody is here"));
    }
    room.Join();
    {
        auto as = room.As(1);
        Realtime().RaiseEvent(91, "others");
        Realtime().RaiseEvent(92, "all", Target::All);
        Realtime().RaiseEvent(93, "host", Target::Host);
        Realtime().RaiseEvent(94, "third", Target({3}));
    }
    room.Settle();
    {
        auto as = room.As(1);
        Realtime().RaiseEvent(95, "maybe", Target::Others, false);
        ears[2]->SetEnabled(false);
    }
    room.Settle();
    EXPECT_THAT(ears[0]->heard,
                ElementsAre("91 from 2: others", "92 from 2: all", "93 from 2: host", "95 from 2: maybe"));
    EXPECT_THAT(ears[1]->heard, ElementsAre("92 from 2: all"));
    EXPECT_THAT(ears[2]->heard, ElementsAre("91 from 2: others", "92 from 2: all", "94 from 2: third"));

    // Events that are accepted only from the host. One receiver may listen to two codes.
    ears[2]->heard.clear();
    ears[2]->SetEnabled(true);
    for (int i : {1, 0}) {
        auto as = room.As(i);
        for (uint8_t code : {96, 97}) Realtime().RaiseEvent(code, "news", Target({3}));
        room.Settle();
    }
    EXPECT_THAT(ears[2]->heard, ElementsAre("96 from 1: news", "97 from 1: news"));
}

TEST(ServerTime, IsTheSameOnAllDevices) {
    TestRoom room(2);
    room[0].RunSeconds(100);  // this device has been running for longer
    room.Join();
    room.RunSeconds(5);
    double times[2];
    for (int i = 0; i < 2; ++i) {
        auto as = room.As(i);
        times[i] = Realtime().ServerTime();
    }
    EXPECT_NEAR(times[0], times[1], 0.02);
    room.RunSeconds(2);
    auto as = room.As(0);
    EXPECT_NEAR(Realtime().ServerTime() - times[0], 2, 0.02);
}
