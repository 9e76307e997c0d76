#pragma once

#include <algorithm>
#include <cmath>
#include <ctime>
#include <functional>
#include <map>
#include <random>

#include "catalogue/GameObjectManager.h"
#include "core/CustomGameplayTools.h"
#include "economy/CoinsManager.h"
#include "engine/net/Wire.h"
#include "game/online/MatchRoom.h"
#include "modes/roleplay/plots/PlotsBuilder.h"
#include "online/lobby/GameMode.h"
#include "online/session/KeptByRoom.h"
#include "online/session/bl_GameManager.h"
#include "online/session/chat/bl_RoomChat.h"
#include "support/BareClient.h"

namespace game {

inline constexpr float huge = 3e38f;

// Arguments that no honest player would send, and a few ordinary ones.
inline const ValueList oddValues = {
    true,
    false,
    0,
    1,
    2,
    -1,
    99,
    INT32_MAX,
    INT32_MIN,
    0.5f,
    -0.5f,
    1e6f,
    huge,
    -huge,
    "",
    "Idle",
    "../../x",
    "{\"a\":[[[[",
    std::string(3000, '\xfe'),
    Vector3(0, 1, 0),
    Vector3(),
    Vector3(huge, -huge, huge),
    Vector3(1e5f, 0, -1e5f),
    Quaternion(),
    Quaternion(0, 0, 0, 0),
    Quaternion(huge, huge, huge, huge),
    ValueList{1, 2, 3},
    ValueTable{{"position", Vector3(huge, 0, 0)}, {"rotation", Quaternion(0, 0, 0, 0)}}};
// Values that no method of the game accepts.
inline const ValueList nonsense = {{},
                                   float(NAN),
                                   float(INFINITY),
                                   Vector3(NAN, 0, INFINITY),
                                   Quaternion(NAN, 0, 0, 1),
                                   PlayerNumber{12345},
                                   Bytes(100, 7),
                                   ValueTable{{1, 2}},
                                   ValueList{ValueList{ValueList{1}}}};

// Settings of a server that lets players send as much as they like, because the game is tested here, not the server.
inline room_server::Settings Patient() {
    room_server::Settings settings;
    settings.limits.messagesPerSecond = settings.limits.bytesPerSecond = settings.limits.roomBytesPerSecond = 1 << 30;
    return settings;
}

// A room with two honest players, and a hostile one who speaks the protocol without running the game.
template <class Room> class Besieged : public Room {
public:
    using Room::As, Room::Step;

    template <class... Args> explicit Besieged(Args&&... args) : Room(2, args...), enemy([this] { TestRoom::Step(); }) {
        enemy.Connect(this->Server().Port());
        enemy.Login("enemy", "key", "test");
        number = enemy.Enter(enemy.Join("room"));
    }

    void Run(double seconds) {
        for (double left = seconds; left > 0; left -= 1.0 / 60) {
            Step();
            Listen();
        }
    }

    // Methods that a peer may call, by the names of their class and their own. The bool says whether the method is on a
    // part inside the object.
    using Methods = std::map<std::string, std::pair<const Method*, bool>>;
    Methods MethodsOf(int view) {
        auto as = As(0);
        Methods methods;
        const NetworkView* shell = Realtime().FindView(view);
        for (Component* part : shell ? shell->GetComponentsInChildren<Component>(true) : std::vector<Component*>())
            for (const Method& method : part->Type().methods.All())
                if (method.caller != Caller::NoPeer && !method.name.starts_with("SendRpc"))
                    methods[part->Type().name + method.name] = {&method, &part->gameObject != &shell->gameObject};
        return methods;
    }

    // Calls each method that `wanted` accepts, on the object itself or by way of its shell, with arguments that fit and
    // with others.
    void CallAll(int view, const std::function<bool(const std::string&)>& wanted) {
        auto as = As(0);
        for (const auto& [name, each] : MethodsOf(view)) {
            if (!wanted(each.first->name)) continue;
            const auto& [method, inside] = each;
            for (int tries = 0, fitting = 0; tries < 200 && fitting < 2; ++tries) {
                ValueList args;
                for (size_t i = 0; i < method->parameters.size(); ++i) args.push_back(AnyOf(oddValues));
                if (!method->fits(args)) continue;
                ++fitting;
                Call(view, *method, inside, args);
            }
            Call(view, *method, inside, {});
            Call(view, *method, inside, ValueList(method->parameters.size() + 1, AnyOf(oddValues)));
            enemy.Say(CallMessage(view, method->name, ValueList(method->parameters.size(), AnyOf(nonsense))));
            enemy.Say(CallMessage(view, "SendRpcToChild", {method->name, AnyOf(nonsense)}));
            enemy.Say(CallMessage(view, "SendRpcToChild", {method->name, std::vector<std::string>(1000, "1")}));
        }
    }

    // Sends the last state that the object's owner has streamed, with odd values in place of some. With `like`, it is
    // the state of that other object.
    void SendSpoiltState(int view) { SendSpoiltState(view, view); }
    void SendSpoiltState(int view, int like) { enemy.Say(StreamMessage(view, Spoilt(states[like]))); }

    size_t Random(size_t count) { return random() % count; }
    const Value& AnyOf(const ValueList& values) { return values[Random(values.size())]; }

    // Calls the method about `times` times. Returns how many calls the other players send within a moment because of
    // it.
    int AskOften(int view, const Method& method, bool inside, int times) {
        heard = 0;
        for (int tries = 0, asked = 0; tries < 1000 && asked < times; ++tries) {
            ValueList args;
            for (size_t i = 0; i < method.parameters.size(); ++i) args.push_back(AnyOf(oddValues));
            if (!method.fits(args)) continue;
            for (int i = 0; i < times / 4; ++i, ++asked) Call(view, method, inside, args);
        }
        Run(0.1);
        return heard;
    }

    BareClient enemy;
    int number = 0;
    // The last arguments of each method, and the last data of each event, that honest players have sent.
    std::map<std::string, ValueList> usualCalls;
    std::map<uint8_t, Value> usualEvents;

private:
    void Call(int view, const Method& method, bool inside, const ValueList& args) {
        const bool hasTexts =
            std::ranges::none_of(args, [](const Value& arg) { return arg.If<ValueList>() || arg.If<ValueTable>(); });
        if (!inside || !hasTexts) return enemy.Say(CallMessage(view, method.name, args));
        if (args.empty()) return enemy.Say(CallMessage(view, "SendRpcToChildWithoutParams", {method.name}));
        std::vector<std::string> texts;
        for (const Value& arg : args) texts.push_back(CustomGameplayTools::ToText(arg));
        enemy.Say(CallMessage(view, "SendRpcToChild", {method.name, texts}));
    }

    void Listen() {
        enemy.Receive();
        for (const Bytes& message : enemy.received) {
            WireReader reader(message);
            using engine::protocol::FromRoom;
            const auto kind = FromRoom(reader.Byte());
            heard += kind == FromRoom::Call;
            if (kind == FromRoom::Call && !(reader.Byte() & protocol::Replayed)) {
                reader.Whole();
                reader.Whole();
                const std::string method = reader.Text();
                usualCalls[method] = reader.List();
            } else if (kind == FromRoom::Event) {
                const uint8_t code = reader.Byte();
                reader.Whole();
                usualEvents[code] = reader.Value();
            }
            if (kind != FromRoom::Stream) continue;
            reader.Whole();
            reader.Double();
            const int view = int(reader.Whole());
            states[view].assign(reader.Rest().begin(), reader.Rest().end());
        }
        enemy.received.clear();
    }

    Bytes Spoilt(std::span<const uint8_t> state) {
        constexpr uint8_t frameMark = 0xff;
        WireReader reader(state);
        WireWriter spoilt;
        while (!reader.AtEnd()) {
            if (reader.Rest()[0] == frameMark) {
                spoilt.Byte(reader.Byte());
                spoilt.Count(reader.Count());
                spoilt.Frame(Spoilt(reader.Frame()));
                continue;
            }
            const Value value = reader.Value();
            ValueList same;
            for (const ValueList* list : {&oddValues, &nonsense})
                for (const Value& odd : *list)
                    if (odd.Raw().index() == value.Raw().index()) same.push_back(odd);
            if (random() % 12 != 0) spoilt.Write(same.empty() || random() % 2 ? value : AnyOf(same));
        }
        Bytes& bytes = spoilt.bytes;
        if (!bytes.empty() && random() % 12 == 0) bytes.resize(random() % bytes.size());
        if (!bytes.empty() && random() % 12 == 0) bytes[random() % bytes.size()] ^= uint8_t(random());
        return std::move(bytes);
    }

    std::mt19937 random{5};
    std::map<int, Bytes> states;
    int heard = 0;  // calls of honest players since it was set to 0
};

// A hostile player sends all that can be said in a room of the role-play city: well formed, with values that the game
// uses, and about any player or thing. Two friends who live in the city receive it.
class Tirade : public Besieged<MatchRoom> {
public:
    // Messages a second of each kind, and the number of kinds that are sent in one second.
    static constexpr int perSecond = 100, atOnce = 12;

    Tirade() : Besieged(engine::RoomOptions{.name = "room", .rights = RightsInRooms()}) {
        enemy.Say(InstantiateMessage(number * protocol::viewsPerPlayer + 1, 1, "Player1"));
        for (const int player : {0, 1}) {
            auto as = As(player);
            TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::RolePlay;
            TarnwickOnline::NetCore::LastSelectedRoom().MapName = "Rp_City";
            CoinsManager::ChangeCoins(300 - *CoinsManager::coins);
            std::vector<Ref<PlotArea>> plots;
            for (const int number : {0, 1}) {
                GameObject& place = GameObject::Create("Plot_" + std::to_string(number));
                place.GetTransform().SetPosition({number * 16.0f - 8, 0, -18});
                plots.emplace_back(MakePlot(place, number, 10));
            }
            MakePlotKeeper(GameObject::Create("City"), plots);
        }
        Run(3);
        for (const int player : {0, 1}) {
            auto as = As(player);
            PlotOf(player).TryBuyForCurrentPlayer();
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
                player ? GameObjectType::WhiteCar : GameObjectType::Fridge, {player * 8.0f - 4, 0.5f, 12}, {}, false,
                false, "");
            TarnwickOnline::bl_RoomChat::Instance()->SetChat("hello");
        }
        Run(2);
    }
    // Lets players who have died respawn.
    void ComeBack() {
        for (const int player : {0, 1}) {
            auto as = As(player);
            if (!NetPlayer::Instance()) TarnwickOnline::bl_GameManager::Instance()->ForceRespawnPlayer();
        }
    }
    PlotArea& PlotOf(int player) {
        PlotArea* plot = nullptr;
        PlotArea::TryGetPlotAt({player * 16.0f - 8, 0, -18}, plot);
        return *plot;
    }
    // Sends each of `things` `perSecond` times a second. Returns the median time of a frame, in seconds of processor
    // time.
    double Hold(double seconds, const std::vector<std::function<void()>>& things = {}) {
        std::vector<double> frames;
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            for (const auto& say : things)
                for (int i = frame * perSecond / 60; i < (frame + 1) * perSecond / 60; ++i) say();
            const std::clock_t start = std::clock();
            Run(1.0 / 60);
            frames.push_back(double(std::clock() - start) / CLOCKS_PER_SEC);
        }
        std::ranges::nth_element(frames, frames.begin() + frames.size() / 2);
        return frames[frames.size() / 2];
    }
    std::vector<std::function<void()>> Everything() {
        auto as = As(0);
        ValueList some = {true, false, 0, 1, 2, 0.5f, 5.0f, "", "Idle", Vector3(0, 1, 12), Vector3::Up, Quaternion()};
        for (const Player* player : Realtime().CurrentRoom()->Players()) {
            some.insert(some.end(), {player->Number(), PlayerNumber{player->Number()}, player->UserId()});
        }
        std::map<std::string, std::pair<const Method*, std::vector<int>>> methods;
        for (const NetworkView* view : Realtime().Views()) {
            some.emplace_back(view->Id());
            for (const auto& [name, method] : MethodsOf(view->Id())) {
                methods[name].first = method.first;
                methods[name].second.push_back(view->Id());
            }
        }
        const auto like = [this, some](const Value& usual) {
            ValueList same{usual};
            for (const Value& each : some)
                if (each.Raw().index() == usual.Raw().index()) same.push_back(each);
            return AnyOf(same);
        };
        std::vector<std::function<void()>> things;
        for (const auto& [name, each] : methods)
            things.push_back([this, some, like, method = each.first, views = each.second] {
                ValueList args;
                if (const auto usual = usualCalls.find(method->name); usual != usualCalls.end())
                    for (const Value& arg : usual->second) args.push_back(like(arg));
                for (int tries = 0; tries < 100 && !method->fits(args); ++tries) {
                    args.clear();
                    for (size_t i = 0; i < method->parameters.size(); ++i) args.push_back(AnyOf(some));
                }
                enemy.Say(CallMessage(views[Random(views.size())], method->name, args));
            });
        for (int code = 1; code < 200; ++code)
            things.push_back([this, some, like, code = uint8_t(code)] {
                Value data = AnyOf(some);
                const auto usual = usualEvents.find(code);
                if (const auto* table = usual != usualEvents.end() ? usual->second.If<ValueTable>() : nullptr) {
                    ValueTable told;
                    for (const auto& [key, value] : *table) told.Set(key, like(value));
                    data = told;
                } else if (usual != usualEvents.end()) {
                    data = usual->second;
                }
                auto event = Start(protocol::ToRoom::Event);
                event.Byte(protocol::ToOthers);
                event.Byte(code);
                event.Write(data);
                enemy.Say(event);
            });
        for (const auto& [key, value] : Realtime().CurrentRoom()->Properties())
            things.push_back([this, like, key = key, value = value] {
                enemy.Say(RoomPropertiesMessage({{key, like(value)}}));
            });
        for (const Player* player : Realtime().CurrentRoom()->Players())
            for (const auto& [key, value] : player->Properties())
                things.push_back([this, like, of = player->Number(), key = key, value = value] {
                    auto change = Start(protocol::ToRoom::PlayerProperties);
                    change.Whole(of);
                    change.Write(ValueTable{{key, like(value)}});
                    change.Write(ValueTable());
                    enemy.Say(change);
                });
        return things;
    }
};

}  // namespace game
