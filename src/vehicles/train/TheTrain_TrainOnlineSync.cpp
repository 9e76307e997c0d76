#include "vehicles/train/TheTrain_TrainOnlineSync.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/KeptByRoom.h"
#include "services/AdsManager.h"
#include "vehicles/train/TheTrain_Train.h"

namespace game {

namespace {

const Value movingKey = "TheTrain.IsMoving", timeKey = "TheTrain.StateTime", positionKey = "TheTrain.PathPos",
            speedKey = "TheTrain.StateSpeed";

const KeptByHost trainProperties{"TheTrain.IsMoving", "TheTrain.StateTime", "TheTrain.PathPos", "TheTrain.StateSpeed"};

constexpr double snapshotInterval = 0.05, roomStateInterval = 1;  // seconds
constexpr float positionSmooth = 14, speedSmooth = 10;            // a second

float Part(float smooth, float seconds) { return 1 - std::exp(-smooth * seconds); }

}  // namespace

// Other parts of the game use the same event numbers with other contents, so each handler checks these.
void TheTrain_TrainOnlineSync::Wake() {
    Realtime().Receive(TrainCommandEventCode, Caller::Anybody, *this, &TheTrain_TrainOnlineSync::OnCommand);
    Realtime().Receive(TrainSnapshotEventCode, Caller::Host, *this, &TheTrain_TrainOnlineSync::OnSnapshot);
}

TheTrain_Train& TheTrain_TrainOnlineSync::Train() const { return *GetComponent<TheTrain_Train>(); }

bool TheTrain_TrainOnlineSync::IsActive() const { return Realtime().InRoom() && GetComponent<TheTrain_Train>(); }

float TheTrain_TrainOnlineSync::TimeStep() {
    const double now = Time().RealNow(), before = std::exchange(lastStep, now);
    return before > 0 ? float(std::max(now - before, 0.0)) * Time().Scale() : 0;
}

// --- What the room knows ---

TheTrain_TrainOnlineSync::State TheTrain_TrainOnlineSync::Standing() const {
    return {false, Realtime().ServerTime(), TheTrain_Train::DefaultPathPosition, 0};
}

TheTrain_TrainOnlineSync::State TheTrain_TrainOnlineSync::ReadState(const ValueTable& properties,
                                                                    bool& complete) const {
    const auto read = [&]<class T>(const Value& key, T& value) {
        const Value* found = properties.Find(key);
        const auto known = found ? found->To<T>() : std::optional<T>();
        if (known) value = *known;
        return known.has_value();
    };
    State known;
    complete = read(movingKey, known.moving) && read(timeKey, known.time) && read(positionKey, known.position) &&
               read(speedKey, known.speed);
    if (!complete) return Standing();
    known.position = Train().WrapPathDistance(known.position);
    known.speed = std::clamp(known.speed, 0.0f, Train().MoveSpeed());
    return known;
}

void TheTrain_TrainOnlineSync::WriteState() {
    nextRoomState = Time().RealNow() + roomStateInterval;
    Realtime().CurrentRoom()->SetProperties({{movingKey, state.moving},
                                             {timeKey, Realtime().ServerTime()},
                                             {positionKey, Train().CurrentPathPosition()},
                                             {speedKey, Train().CurrentSpeed()}});
}

// Moves the train to where it must have come since that state was written.
void TheTrain_TrainOnlineSync::ApplyState(const State& known) {
    state = known;
    initialized = true;
    needsRoomState = followsSnapshot = false;
    const TheTrain_Train& train = Train();
    constexpr double longest = 86400;  // seconds; limits the times that another device may claim
    const float elapsed = float(std::clamp(Realtime().ServerTime() - state.time, 0.0, longest));
    const float top = train.MoveSpeed();
    const float ramp = std::max(state.moving ? train._accelerationTime : train._decelerationTime, 0.0001f);
    const float change = (state.moving ? top : -top) / ramp, target = state.moving ? top : 0;
    const float ramped = change == 0 ? 0 : std::min(elapsed, std::max((target - state.speed) / change, 0.0f));
    const float speed = ramped < elapsed ? target : state.speed + change * ramped;
    const float way = state.speed * ramped + change * ramped * ramped / 2 + (elapsed - ramped) * target;
    Train().SetOnlineRuntimeState(state.position - way, speed);
    lastStep = Time().RealNow();
}

void TheTrain_TrainOnlineSync::ReadRoom() {
    bool complete;
    ApplyState(ReadState(Realtime().CurrentRoom()->Properties(), complete));
}

void TheTrain_TrainOnlineSync::InitializeOnlineState() {
    if (!IsActive()) return;
    bool complete;
    ReadState(Realtime().CurrentRoom()->Properties(), complete);
    ReadRoom();
    if (Realtime().IsHost() && !complete) WriteState();
    PassOnHostingOfWatcher();
    Train().ApplyMovementAtPathPosition(Train().CurrentPathPosition());
    ShowMovement();
}

void TheTrain_TrainOnlineSync::OnRoomProperties(const ValueTable& changed) {
    if (!IsActive()) return;
    bool complete;
    const State known = ReadState(changed, complete);
    if (!complete) return;
    const bool host = Realtime().IsHost();
    // The host also receives the states that he wrote before the last command. These are ignored.
    if (initialized && host && (known.moving == state.moving || known.time < state.time)) return;
    if (initialized && known.moving == state.moving && followsSnapshot && !needsRoomState) return;
    ApplyState(known);
    ShowMovement();
}

// --- Driving ---

void TheTrain_TrainOnlineSync::Tick() {
    if (!IsActive()) return;
    Player& me = Realtime().Me();
    if (Realtime().IsHost() && AdsManager::IsPlayerWatchingAd(&me) && PassOnHosting(me.Number())) return;
    Realtime().IsHost() ? DriveTrain() : FollowHost();
    Train().ApplyMovementAtPathPosition(Train().CurrentPathPosition());
    ShowMovement();
}

void TheTrain_TrainOnlineSync::DriveTrain() {
    TheTrain_Train& train = Train();
    const float seconds = TimeStep();
    const float speed = train.UpdateOnlineSpeed(train.CurrentSpeed(), state.moving, seconds);
    train.SetOnlineRuntimeState(train.MoveOnlineTrain(train.CurrentPathPosition(), speed, seconds), speed);
    const double now = Time().RealNow();
    if (now >= nextSnapshot) {
        nextSnapshot = now + snapshotInterval;
        Realtime().RaiseEvent(TrainSnapshotEventCode, ValueList{train.CurrentPathPosition(), train.CurrentSpeed()},
                              Target::Others, false);
    }
    if (now >= nextRoomState) WriteState();
}

void TheTrain_TrainOnlineSync::FollowHost() {
    TheTrain_Train& train = Train();
    const float seconds = TimeStep();
    if (!followsSnapshot) {
        const float speed = train.UpdateOnlineSpeed(train.CurrentSpeed(), state.moving, seconds);
        train.SetOnlineRuntimeState(train.MoveOnlineTrain(train.CurrentPathPosition(), speed, seconds), speed);
        return;
    }
    const float late = float(std::max(Time().RealNow() - snapshot.received, 0.0));
    const float target = train.WrapPathDistance(snapshot.position - snapshot.speed * late);
    const float speed = train.CurrentSpeed() + Part(speedSmooth, seconds) * (snapshot.speed - train.CurrentSpeed());
    const float from = train.MoveOnlineTrain(train.CurrentPathPosition(), speed, seconds);
    // Takes the shorter way round the track.
    const float length = train.PathLength();
    float way = target - from;
    if (length > 0 && std::abs(way) > length / 2) way -= std::copysign(length, way);
    train.SetOnlineRuntimeState(from + Part(positionSmooth, seconds) * way, speed);
}

void TheTrain_TrainOnlineSync::ShowMovement() {
    if (shown && shownMoving == state.moving) return;
    Train().SetMovementVisualState(state.moving, shown);
    shown = true;
    shownMoving = state.moving;
}

// --- Commands ---

void TheTrain_TrainOnlineSync::RequestMovementState(bool shouldMove) {
    if (!IsActive() || (initialized && state.moving == shouldMove)) return;
    if (Realtime().IsHost())
        Commit(shouldMove);
    else
        Realtime().RaiseEvent(TrainCommandEventCode, ValueList{shouldMove}, Target::Host);
}

void TheTrain_TrainOnlineSync::Commit(bool shouldMove) {
    ApplyState({shouldMove, Realtime().ServerTime(), Train().CurrentPathPosition(), Train().CurrentSpeed()});
    WriteState();
    ShowMovement();
}

void TheTrain_TrainOnlineSync::OnCommand(const RoomEvent& event) {
    const auto* values = event.data.If<ValueList>();
    if (!values || values->empty() || !IsActive() || !Realtime().IsHost()) return;
    const bool* moving = values->front().If<bool>();
    if (!moving || (initialized && *moving == state.moving) || Time().RealNow() < nextCommand) return;
    nextCommand = Time().RealNow() + 0.25;  // real time; limits the commands, as each one is sent to the whole room
    Commit(*moving);
}

void TheTrain_TrainOnlineSync::OnSnapshot(const RoomEvent& event) {
    const auto* values = event.data.If<ValueList>();
    if (!values || values->size() < 2 || !IsActive() || Realtime().IsHost()) return;
    const float *position = (*values)[0].If<float>(), *speed = (*values)[1].If<float>();
    if (!position || !speed || !std::isfinite(*position) || !std::isfinite(*speed)) return;
    snapshot = {Train().WrapPathDistance(*position), std::clamp(*speed, 0.0f, Train().MoveSpeed()), Time().RealNow()};
    followsSnapshot = true;
    needsRoomState = false;
}

// --- Who drives ---

void TheTrain_TrainOnlineSync::OnHostSwitched(Player&) {
    if (!IsActive()) return;
    nextSnapshot = nextRoomState = Time().RealNow();
    ReadRoom();
    needsRoomState = true;
    PassOnHostingOfWatcher();
}

void TheTrain_TrainOnlineSync::OnPlayerProperties(Player& player, const ValueTable& changed) {
    if (IsActive() && changed.Get<bool>("IsWatchingAd") && player.IsHost()) PassOnHosting(player.Number());
}

void TheTrain_TrainOnlineSync::PassOnHostingOfWatcher() {
    const Player& host = Realtime().CurrentRoom()->Host();
    if (AdsManager::IsPlayerWatchingAd(&host)) PassOnHosting(host.Number());
}

// Makes another player the host while this one watches an ad: his game stands still then, and the train would too.
bool TheTrain_TrainOnlineSync::PassOnHosting(int player) {
    if (!IsActive() || player <= 0) return false;
    Room& room = *Realtime().CurrentRoom();
    const auto free = std::ranges::find_if(room.Players(), [player](const Player* each) {
        return each->Number() != player && !AdsManager::IsPlayerWatchingAd(each);
    });
    if (free == room.Players().end()) return false;
    if (Realtime().IsHost() && Realtime().Me().Number() == player) WriteState();
    if (!room.SetHost(**free)) return false;
    Realtime().SendNow();
    return true;
}

}  // namespace game
