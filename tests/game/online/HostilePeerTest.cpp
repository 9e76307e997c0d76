#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "catalogue/InteractableGravyObject.h"
#include "core/FixedViews.h"
#include "core/Hit.h"
#include "engine/base/Log.h"
#include "game/actors/ActorRoom.h"
#include "game/online/HostileGuest.h"
#include "online/play/FlameCollisionNetworkSync.h"
#include "online/play/SprayPaintNetworkDrawingSync.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_GunPickUp.h"
#include "online/session/chat/bl_RoomChat.h"
#include "online/session/match/bl_KickVotation.h"
#include "world/FireField.h"

namespace game {
namespace {

struct BesiegedRoom : Besieged<ActorRoom> {
    BesiegedRoom() : Besieged(Patient()) {}
};

// Types of the catalogue that together have all methods that a peer may call, and all kinds of streamed state.
constexpr GameObjectType withAllParts[] = {GameObjectType::AngryMunci,
                                           GameObjectType::AngryMunciFire,
                                           GameObjectType::Hamster,
                                           GameObjectType::GToilet,
                                           GameObjectType::ToiletScientist,
                                           GameObjectType::ToiletSoldier,
                                           GameObjectType::ToiletCrab,
                                           GameObjectType::ToiletHelicopter,
                                           GameObjectType::Stallker,
                                           GameObjectType::ToiletSkull,
                                           GameObjectType::ToiletSmurf,
                                           GameObjectType::SCP096,
                                           GameObjectType::Kinger,
                                           GameObjectType::Marla,
                                           GameObjectType::ToiletAstroDetainerUpgraded,
                                           GameObjectType::SkyTapes,
                                           GameObjectType::ToiletGmanUpgraded,
                                           GameObjectType::Alpha,
                                           GameObjectType::HungryWorm,
                                           GameObjectType::HungryWormGreen,
                                           GameObjectType::OmniDroidLvl12,
                                           GameObjectType::TitanSpeakerMan,
                                           GameObjectType::UpgradedTitanSpeakerMan,
                                           GameObjectType::WhiteCar,
                                           GameObjectType::Motorbike,
                                           GameObjectType::AirBoard,
                                           GameObjectType::T72,
                                           GameObjectType::TornadoVehicle,
                                           GameObjectType::Bike,
                                           GameObjectType::BaseWall,
                                           GameObjectType::Cat,
                                           GameObjectType::CompositeToilet,
                                           GameObjectType::Corner_1x1};

TEST(HostilePeer, LeavesTheOthersAWorldToPlayIn) {
    BesiegedRoom room;
    ASSERT_GT(room.number, 0);
    std::vector<int> views;
    {
        auto as = room.As(1);
        for (const GameObjectType type : withAllParts) {
            const Vector3 place(float(views.size() % 6) * 9 - 24, 0.5f, float(views.size() / 6) * 9 - 24);
            auto* shell =
                GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, place, {}, false, false, "");
            views.push_back(ViewOf(shell->gameObject)->Id());
        }
        // The body of the second player, with what it holds.
        views.push_back(ViewOf(*Realtime().Instantiate("OnlinePlayer", {0, 0, 20}, {}))->Id());
    }
    room.Run(1);
    const auto objects = [&](int player) {
        auto as = room.As(player);
        return World::Current().FindAll<Transform>(true).size();
    };
    const size_t before = objects(0);

    // The hostile player first calls as a stranger, then as the owner, at last while the things are being destroyed.
    const auto goes = [](const std::string& method) {
        return method.starts_with("DestroyMe") || method == "StartDisolve" || method == "StartTransformation";
    };
    const auto stays = [&](const std::string& method) { return !goes(method); };
    for (int view : views) {
        room.CallAll(view, stays);
        room.Run(1.0 / 60);
    }
    for (int view : views) room.enemy.Say(OwnMessage(view, room.number));
    room.Run(0.3);
    for (int view : views) {
        room.CallAll(view, stays);
        room.Run(1.0 / 60);
    }
    for (int i = 0; i < 40; ++i) {
        for (int view : views) room.SendSpoiltState(view);
        room.Run(1.0 / 60);
    }
    room.Run(0.5);
    for (int player : {0, 1}) {
        auto as = room.As(player);
        for (Transform* each : World::Current().FindAll<Transform>(true)) {
            EXPECT_LE(each->Position().Length(), 1e7f) << player << ": " << each->gameObject.name;
            EXPECT_LE(each->LossyScale().Length(), 1e4f) << player << ": " << each->gameObject.name;
        }
        EXPECT_LT(objects(player), before * 3) << player;
    }
    for (int view : views) {
        room.CallAll(view, goes);
        room.enemy.Say(DestroyMessage({view}));
        room.CallAll(view, stays);
        room.Run(1.0 / 60);
    }
    room.Run(2);

    // The other players go on as if nothing had been, away from things that are still about to blow up.
    const int view = room.Spawn(1, Person, {28, 0, -28});
    ASSERT_TRUE(room.Actor(0, view) && room.Actor(1, view));
    const float full = room.Actor(0, view)->health->maxHP;
    {
        auto as = room.As(0);
        room.Actor(0, view)->health->TakeDamage(10, false);
    }
    room.Run(0.3);
    EXPECT_LT(room.Actor(0, view)->health->currentHp, full);
    EXPECT_EQ(room.Actor(0, view)->health->currentHp, room.Actor(1, view)->health->currentHp);
    // Blasts of the things that are left may have pushed the actor.
    EXPECT_LT(Vector3::Distance(room.Actor(0, view)->transform.Position(), room.Actor(1, view)->transform.Position()),
              1);
}

// Two players who fight each other, and a hostile one who has a body, too, and says all that can be said in a match.
TEST(HostilePeer, DoesNoMoreToPlayersThanAGunCan) {
    using namespace TarnwickOnline;
    Besieged<MatchRoom> room(engine::RoomOptions{.name = "room", .rights = RightsInRooms()}, Patient());
    ASSERT_GT(room.number, 0);
    const int body = room.number * protocol::viewsPerPlayer + 1;
    room.enemy.Say(InstantiateMessage(body, 1, "Player1"));
    room.Run(1);
    const int bodies[] = {room.Own(0).ViewId(), room.Own(1).ViewId(), body};
    ASSERT_TRUE(NetPlayer::Of(room.number)) << "he stands there like everybody";
    const Vector3 places[] = {room.Own(0).transform.Position(), room.Own(1).transform.Position()};

    std::vector<int> views(std::begin(bodies), std::end(bodies));
    views.insert(views.end(), {1, 2});
    for (int round = 0; round < 3; ++round) {
        for (const int view : views) {
            room.CallAll(view, [](const std::string&) { return true; });
            room.Run(0.1);
        }
        for (const int view : bodies) room.SendSpoiltState(view, bodies[0]);
        for (int code = 101; code <= 120; ++code) {
            auto event = Start(protocol::ToRoom::Event);
            event.Byte(protocol::ToOthers);
            event.Byte(uint8_t(code));
            event.Write(Value(ValueTable{{"type", round},
                                         {"name", room.AnyOf(oddValues)},
                                         {"gunID", room.AnyOf(oddValues)},
                                         {"info", ValueList{room.AnyOf(oddValues), room.AnyOf(oddValues)}},
                                         {"origin", round ? Value(places[0]) : room.AnyOf(oddValues)},
                                         {"dir", room.AnyOf(oddValues)}}));
            room.enemy.Say(event);
        }
        for (const char* key : {"Team", "Kills", "IsSuspended", "IsWatchingAd", "PlayerPing"})
            for (const int player : {1, 2, room.number}) {
                auto change = Start(protocol::ToRoom::PlayerProperties);
                change.Whole(player);
                change.Write(ValueTable{{key, round ? room.AnyOf(oddValues) : Value(true)}});
                change.Write(ValueTable());
                room.enemy.Say(change);
            }
        for (const char* key : {"GameMode", "MapName", "rGm", "rFf", "rTs", "RoomKind", "GameStarted"})
            room.enemy.Say(RoomPropertiesMessage({{key, "PrivateLobby"}}));
        room.Run(0.5);
    }
    room.enemy.Say(DestroyMessage({bodies[0], bodies[1], 1, 2}));
    room.enemy.Say(OwnMessage(bodies[0], room.number));
    room.Run(1);

    for (const int player : {0, 1}) {
        SCOPED_TRACE(player);
        auto as = room.As(player);
        ASSERT_TRUE(Realtime().InRoom()) << "he threw him out";
        EXPECT_EQ(Realtime().IsHost(), player == 0);
        EXPECT_EQ(bl_GameManager::Instance()->GameMatchState(), MatchState::Playing);
        EXPECT_FALSE(Realtime().Me().Get<bool>("IsSuspended"));
        EXPECT_EQ(Realtime().Me().Get<int>("Kills"), 0) << "he makes murderers";
        if (const NetPlayer* own = NetPlayer::Instance()) {  // null when the player was shot
            EXPECT_LT(Vector3::Distance(own->transform.Position(), places[player]), 3) << "farther than a push";
            EXPECT_TRUE(own->gameObject.ActiveInHierarchy());
            EXPECT_FALSE(own->IsInPrison);
        }
        for (const Transform* each : World::Current().FindAll<Transform>(true))
            EXPECT_LE(each->Position().Length(), 1e7f) << each->gameObject.name;
        bl_GameManager::Instance()->ForceRespawnPlayer();
    }
    // The two friends go on, and hit each other as before.
    room.Run(4);
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        Hit hit;
        hit.amount = 10;
        hit.by = room.Own(player);
        room.Seen(1 - player, player).TakeHit(hit);
    }
    room.Run(0.3);
    for (const int player : {0, 1})
        for (const int by : {0, 1}) EXPECT_EQ(room.Seen(player, by).HitPoints(), 90) << player << " for " << by;
}

// The server limits how much a player may say: a hostile player who made the others say too much would silence them.
TEST(HostilePeer, HasTheOthersSayNoMoreThanAPlayerWould) {
    Besieged<MatchRoom> room(engine::RoomOptions{.name = "room", .rights = RightsInRooms()}, Patient());
    room.enemy.Say(InstantiateMessage(room.number * protocol::viewsPerPlayer + 1, 1, "Player1"));
    room.Run(3);
    int actor = 0;
    {
        auto as = room.As(1);
        auto* shell =
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(Person, {0, 0, 20}, {}, false, false, "");
        actor = ViewOf(shell->gameObject)->Id();
    }
    room.Run(1);
    constexpr int times = 800, most = 250;  // the army of one player may strike so often at once
    for (const int view : {room.Own(0).ViewId(), room.Own(1).ViewId(), actor, 1, 2})
        for (const auto& [name, method] : room.MethodsOf(view))
            EXPECT_LT(room.AskOften(view, *method.first, method.second, times), most) << name;
}

TEST(HostilePeer, LeavesFriendsTheirLifeWhateverHeSays) {
    using namespace TarnwickOnline;
    Tirade room;
    ASSERT_GT(room.number, 0);
    const auto things = room.Everything();
    EXPECT_GT(things.size(), 250u);
    for (size_t i = 0; i < things.size(); i += Tirade::atOnce) {
        const size_t end = std::min(things.size(), i + Tirade::atOnce);
        room.Hold(1, {things.begin() + i, things.begin() + end});
        room.ComeBack();
    }
    room.Run(5);
    room.ComeBack();
    room.Run(1);
    for (const int player : {0, 1}) {
        SCOPED_TRACE(player);
        auto as = room.As(player);
        ASSERT_TRUE(Realtime().InRoom());
        EXPECT_EQ(Realtime().IsHost(), player == 0);
        EXPECT_TRUE(NetPlayer::Instance()) << "he doesn't come back";
        EXPECT_TRUE(room.PlotOf(player).IsOwner(PlotArea::GetCurrentPlayerId()));
        bl_RoomChat::Instance()->SetChat("I am " + std::to_string(player));
    }
    room.Run(0.5);
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        const std::string read = bl_RoomChat::Instance()->chatText->GetText();
        for (const char* said : {"I am 0", "I am 1"}) EXPECT_NE(read.find(said), read.npos) << player << ": " << read;
    }
    // The friends vote the hostile player out, once the vote that he has begun is over.
    for (int second = 0; second < 60 && room.Client(0).CurrentRoom()->PlayerCount() > 2; ++second) {
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            if (player == 0) bl_KickVotation::Instance()->RequestKick(Realtime().CurrentRoom()->Find(room.number));
            if (bl_KickVotation::Instance()->IsOpen) bl_KickVotation::Instance()->Vote(true);
        }
        room.Run(1);
    }
    EXPECT_EQ(room.Client(0).CurrentRoom()->PlayerCount(), 2);
}

// Each method is tried on a new thing, as nothing outlives all that can be said to it. The hostile player calls it as
// often as the server lets him.
TEST(HostilePeer, GetsNoMoreOutOfThingsThanAPlayerWould) {
    BesiegedRoom room;
    engine::Log::PrintFrom(LogKind::Exception);
    // Limits for the calls of the other players, and for new objects, such as shots that still fly.
    constexpr int times = 800, mostCalls = 250, mostObjects = 1000;
    int placed = 0;
    const auto place = [&](GameObjectType type, bool isHis) {
        int view = room.number * protocol::viewsPerPlayer + ++placed;
        if (isHis) {
            room.enemy.Say(InstantiateMessage(view, 1, "RealtimeAssetBundleHandler"));
            room.enemy.Say(CallMessage(view, "SpawnObjectFromBundle", {int(type), false}));
        } else {
            auto as = room.As(1);
            auto* shell =
                GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, {}, {}, false, false, "");
            view = ViewOf(shell->gameObject)->Id();
        }
        room.Run(0.5);
        return view;
    };
    const auto objects = [&] {
        auto as = room.As(0);
        return int(World::Current().FindAll<Transform>(true).size());
    };
    std::set<std::string> tried;
    for (const auto& [type, isHis] : {std::pair(GameObjectType::GToilet, false),
                                      {GameObjectType::ToiletAstroDetainerUpgraded, true},
                                      {GameObjectType::T72, true}}) {
        int view = place(type, isHis);
        for (const auto& [name, method] : room.MethodsOf(view)) {
            if (!tried.insert(method.first->name + (isHis ? " of his" : "")).second) continue;
            const int before = objects();
            EXPECT_LT(room.AskOften(view, *method.first, method.second, times), mostCalls) << name;
            EXPECT_LT(objects(), before + mostObjects) << name;
            auto as = room.As(0);
            if (NetworkView* thing = Realtime().FindView(view)) Realtime().DestroyForAll(thing->gameObject);
            view = place(type, isHis);
        }
    }
}

// The server limits the methods that take things away, or a hostile player could clear the map. Weapons have no such
// limit.
TEST(HostilePeer, IsCountedWheneverHeTakesAThingAway) {
    BesiegedRoom room;
    engine::Log::PrintFrom(LogKind::Exception);
    const std::vector<std::string> counted = RightsInRooms().removal;
    const std::set<std::string> weapons{"Damage",     "SyncDamage", "RequestDamageFromClient",
                                        "ToolGunDie", "Explode",    "Explosion"};
    std::set<std::string> tried;
    for (const GameObjectType type :
         {GameObjectType::AngryMunci, GameObjectType::Cat, GameObjectType::ToiletHelicopter, GameObjectType::WhiteCar,
          GameObjectType::T72, GameObjectType::TornadoVehicle, GameObjectType::BaseWall, GameObjectType::Fridge}) {
        int view = 0;
        const auto isThere = [&] {
            auto as = room.As(0);
            const NetworkView* shell = Realtime().FindView(view);
            return shell && shell->GetComponentInChildren<InteractableGravyObject>(true);
        };
        const auto place = [&] {
            if (view && isThere()) return;
            {
                auto as = room.As(1);
                view = ViewOf(GameObjectManager::Instance()
                                  ->SpawnNewObjectInRealtimeNetwork(type, {0, 0.5f, 12}, {}, false, false, "")
                                  ->gameObject)
                           ->Id();
            }
            room.Run(0.5);
        };
        place();
        for (const auto& [name, method] : room.MethodsOf(view)) {
            const std::string& called = method.first->name;
            if (method.first->caller != Caller::Anybody || !tried.insert(called).second) continue;
            place();
            room.AskOften(view, *method.first, method.second, 8);
            room.Run(1.5);
            if (!isThere()) {
                EXPECT_TRUE(std::ranges::count(counted, called) || weapons.contains(called)) << name;
            }
        }
    }
    EXPECT_GT(tried.size(), 20u);
}

TEST(HostilePeer, CannotFillADiskWithWhatTheOthersNoteOfHim) {
    engine::Log::PrintFrom(LogKind::Error);
    testing::internal::CaptureStderr();
    constexpr int all = 50000;
    for (int i = 0; i < all; ++i) engine::Log::Error("he asks for nonsense");
    const std::string printed = testing::internal::GetCapturedStderr();
    const auto lines = std::ranges::count(printed, '\n');
    EXPECT_LT(lines, all / 2);
}

// Paint, fire and water are events that any player may send.
TEST(HostilePeer, PaintsAndBurnsNoMoreThanAPlayerCan) {
    Besieged<MatchRoom> room(engine::RoomOptions{.name = "room"}, Patient());
    ASSERT_GT(room.number, 0);
    const int painter = 2;  // number of the second player
    const std::vector<Vector3> line{{0, 0, 4}, {1, 0, 4}, {1, 0, 5}};
    {
        auto as = room.As(1);
        SprayPaintNetworkDrawingSync::SendDrawing({line, Vector3::Down, "FF0000"});
    }
    const auto say = [&](int code, const Value& data) {
        auto event = Start(protocol::ToRoom::Event);
        event.Byte(protocol::ToOthers);
        event.Byte(uint8_t(code));
        event.Write(data);
        room.enemy.Say(event);
    };
    const auto strokes = [&] {  // number of points of each stroke
        auto as = room.As(0);
        std::vector<size_t> points;
        for (const auto* shown : FindComponents<LineRenderer>())
            if (shown->Name() == "PaintDrawing") points.push_back(shown->points.size());
        return points;
    };
    room.Run(0.3);
    ASSERT_EQ(strokes().size(), 1u);
    say(93, ValueList{painter});
    say(91, ValueList{line, Vector3::Down, "00FF00", painter});
    room.Run(0.3);
    EXPECT_EQ(strokes().size(), 1u) << "he wipes another's paint, or paints in his name";

    for (int i = 0; i < 600; ++i) {
        for (const int code : {91, 92, 93}) {
            ValueList odd;
            for (int length = i % 5; length > 0; --length) odd.push_back(room.AnyOf(i % 2 ? oddValues : nonsense));
            say(code, odd);
        }
        say(91, ValueList{std::vector<Vector3>(i % 3 ? 2 : 900, Vector3(float(i % 40) - 20, 0, float(i % 7))),
                          Vector3::Down, "0000FF", room.number});
        say(92, ValueList{Vector3(float(i % 25) * 2 - 24, 0, float(i / 25) * 2 - 24), Vector3::Up});
        if (i % 10 == 0) room.Run(1.0 / 60);
    }
    room.Run(0.5);
    size_t points = 0;
    for (const size_t each : strokes()) points += each;
    EXPECT_LE(points, SprayPaintNetworkDrawingSync::MostPoints + line.size());
    EXPECT_LE(strokes().size(), SprayPaintNetworkDrawingSync::MostStrokes + 1);
    auto as = room.As(0);
    EXPECT_LE(FindComponents<FireField>().size(), TarnwickOnline::FlameCollisionNetworkSync::MostPatches);
    for (const Transform* each : World::Current().FindAll<Transform>(true))
        EXPECT_LE(each->Position().Length(), 1e7f) << each->gameObject.name;
}

// Games keep the name of each template that was asked for, also of those that don't exist.
TEST(HostilePeer, CannotFillTheMemoryWithNamesOfTemplates) {
    Besieged<MatchRoom> room(engine::RoomOptions{.name = "room"}, Patient());
    size_t longest = 0;
    {
        auto as = room.As(0);
        Realtime().findTemplate = [&](std::string_view name) {
            longest = std::max(longest, name.size());
            return nullptr;
        };
    }
    const int first = room.number * protocol::viewsPerPlayer + 1;
    room.enemy.Say(InstantiateMessage(first, 1, "unknown"));
    room.enemy.Say(InstantiateMessage(first + 1, 1, std::string(60000, 'x')));
    room.Run(0.3);
    EXPECT_EQ(longest, std::string_view("unknown").size());
}

// A hostile host may say for ever that objects that don't exist belong to somebody.
TEST(HostilePeer, NamesOwnersWithoutHoldingUpTheOthers) {
    Besieged<MatchRoom> room(engine::RoomOptions{.name = "room"}, Patient());
    room.Run(1);
    {
        auto as = room.As(0);
        Realtime().CurrentRoom()->SetHost(*Realtime().CurrentRoom()->Find(room.number));
    }
    room.Run(0.5);
    int next = 1 << 21;
    const auto name = [&] {  // returns the time that this takes
        const std::clock_t start = std::clock();
        for (int call = 0; call < 20; ++call) {
            std::vector<int> owners;
            for (int i = 0; i < 2000; ++i) owners.insert(owners.end(), {++next, 1});
            room.enemy.Say(CallMessage(FixedView::Ownership, "RPC_ApplyOwnership", {owners}));
            room.Run(1.0 / 60);
        }
        return std::clock() - start;
    };
    const std::clock_t first = name();
    for (int i = 0; i < 20; ++i) name();
    EXPECT_LT(name(), 4 * first);
}

// Hundreds of guns would lie in one another, and make the frames so slow that more guns come than go.
TEST(HostilePeer, CannotPileUpHundredsOfGunsInOneFrame) {
    Besieged<MatchRoom> room(engine::RoomOptions{.name = "room"}, Patient());
    room.enemy.Say(InstantiateMessage(room.number * protocol::viewsPerPlayer + 1, 1, "Player1"));
    room.Run(3);
    constexpr int all = 600, few = 25;
    for (int i = 0; i < all; ++i) {
        auto event = Start(protocol::ToRoom::Event);
        event.Byte(protocol::ToOthers);
        event.Byte(TarnwickOnline::PropertiesKeys::WeaponPickUpEvent);
        event.Write(Value(ValueTable{
            {"type", 1}, {"name", std::to_string(i)}, {"info", ValueList{1, 1}}, {"origin", Vector3(0, 1, 8)}}));
        room.enemy.Say(event);
    }
    room.Run(0.2);
    auto as = room.As(0);
    ASSERT_TRUE(NetPlayer::Of(room.number));
    int guns = 0;
    for (const auto* gun : FindComponents<TarnwickOnline::bl_GunPickUp>()) {
        ++guns;
        const std::string name = gun->Name();
        EXPECT_LT(std::atoi(name.c_str() + name.find('/') + 1), few) << "of those that came after it";
    }
    EXPECT_GT(guns, few / 2);
}

// Each device builds only a few of the titans in a frame, and builds in between what others place meanwhile.
TEST(HostilePeer, CannotStopTheGameByPlacingMuch) {
    BesiegedRoom room;
    constexpr int titans = 40;
    const int first = room.number * protocol::viewsPerPlayer + 1;
    const auto objects = [&] {
        auto as = room.As(0);
        return int(World::Current().FindAll<Transform>(true).size());
    };
    const auto titan = [&](int i) { return room.Actor(0, first + i); };
    room.Run(1);
    const int empty = objects();
    for (int i = 0; i < titans; ++i) {
        room.enemy.Say(InstantiateMessage(first + i, 1, "RealtimeAssetBundleHandler"));
        room.enemy.Say(CallMessage(first + i, "SpawnObjectFromBundle", {int(GameObjectType::TitanSpeakerMan), false}));
        room.enemy.Say(CallMessage(first + i, "SendRpcToChildWithoutParams", {"Activate"}));
    }
    int friends = 0;
    {
        auto as = room.As(1);
        auto* shell =
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(Person, {0, 0, 20}, {}, false, false, "");
        friends = ViewOf(shell->gameObject)->Id();
    }
    int most = 0, before = objects(), frames = 0, friendAfter = 0;
    for (; frames < 600 && !titan(titans - 1); ++frames) {
        room.Run(1.0 / 60);
        const int now = objects();
        most = std::max(most, now - before);
        before = now;
        if (!friendAfter && room.Actor(0, friends)) friendAfter = frames;
    }
    room.Run(1);
    const int each = (objects() - empty) / titans;
    EXPECT_LE(most, room.Client(0).objectsPerFrame + 3 * each);
    EXPECT_GT(frames, titans / 4);
    EXPECT_LT(friendAfter, frames / 2);
    for (int i = 0; i < titans; ++i) {
        ASSERT_TRUE(titan(i)) << i;
        EXPECT_TRUE(titan(i)->isActive) << "what was said to him has waited for him";
    }
}

}  // namespace
}  // namespace game
