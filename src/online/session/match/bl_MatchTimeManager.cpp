/*
 * Runs the clock of a match on server time, which is the same for all devices. The host goes
 * through waiting or a countdown to the start, and writes state and start time into the room's
 * properties; the other devices copy them in ReadRoom. On each device a new state passes through
 * Enter, which raises onMatchStart. FinishRound closes the round on this device, counts down, and
 * then begins a new round or leaves the room.
 */
#include "online/session/match/bl_MatchTimeManager.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_RoomSettings.h"
#include "online/session/hud/bl_RoundFinishScreen.h"

namespace game::TarnwickOnline {

using Keys = PropertiesKeys;

MethodTable bl_MatchTimeManager::Methods() {
    return Component::Methods().With({{"RpcStartTime", &bl_MatchTimeManager::RpcStartTime, Caller::Host}});
}

bool bl_MatchTimeManager::HaveTimeStarted() {
    const auto clock = Instance();
    return clock && clock->state == RoomTimeState::Started;
}

// Subtracts as double before narrowing to float, so a large server time loses no precision. A
// start at 1000 and a server time of 1042.5 give 42.5, also for a player who joined late.
float bl_MatchTimeManager::CurrentTime() const {
    return state == RoomTimeState::Started ? float(Realtime().ServerTime() - startedAt) : 0;
}

// --- The start ---

void bl_MatchTimeManager::Start() {
    if (!isRoomReady()) return;
    // The room is read first, so that a host who finds a match already running does not start it
    // again.
    ReadRoom();
    if (Realtime().IsHost() && state == RoomTimeState::None) Init();
}

// Takes one of three ways: wait, count down or begin at once. In the first, the clock stays in
// Waiting until InitAfterWaiting is called.
void bl_MatchTimeManager::Init() {
    const auto match = bl_GameManager::Instance();
    if (match && match->GameMatchState() == MatchState::Waiting)
        SetTimeState(RoomTimeState::Waiting);
    else if (bl_GameData::Instance().useCountDownOnStart)
        countDown = StartRoutine(CountDownToStart());
    else
        Begin();
}

Routine bl_MatchTimeManager::CountDownToStart() {
    SetTimeState(RoomTimeState::Countdown);
    co_await Seconds(float(bl_GameData::Instance().CountDownTime));
    Begin();
}

void bl_MatchTimeManager::Begin() {
    // The start time is set before the state, since Enter raises onMatchStart and a listener that
    // asks for CurrentTime must not get the time since an older start.
    RestartTime();
    SetTimeState(RoomTimeState::Started);
    if (const auto match = bl_GameManager::Instance()) match->SetGameState(MatchState::Playing);
}

void bl_MatchTimeManager::RestartTime() {
    if (!isRoomReady() || !Realtime().IsHost()) return;
    startedAt = Realtime().ServerTime();
    Realtime().CurrentRoom()->Set(Keys::StartTimeKey, startedAt);
}

void bl_MatchTimeManager::InitAfterWaiting() {
    if (!isRoomReady() || !Realtime().IsHost()) return;
    Begin();
    View().Call(&bl_MatchTimeManager::RpcStartTime, Target::All, RoomTimeState::Waiting);
}

// Players who have waited begin anew, each in his team.
void bl_MatchTimeManager::RpcStartTime(RoomTimeState) {
    if (const auto match = bl_GameManager::Instance()) match->SpawnPlayer(myTeam());
}

void bl_MatchTimeManager::SetTimeState(RoomTimeState newState) {
    // Only the host writes to the room, but the state is entered on this device in either case.
    if (isRoomReady() && Realtime().IsHost()) Realtime().CurrentRoom()->Set(Keys::TimeState, newState);
    Enter(newState);
}

void bl_MatchTimeManager::Enter(RoomTimeState newState) {
    // Set before the event, so that listeners already find HaveTimeStarted true.
    state = newState;
    if (state == RoomTimeState::Started) bl_EventHandler::onMatchStart->Raise();
}

// --- What the host tells ---

void bl_MatchTimeManager::ReadRoom() {
    const Room& room = *Realtime().CurrentRoom();
    // The present values serve as defaults, so a property that the room lacks changes nothing.
    RoundDuration = room.Get(Keys::TimeRoomKey, RoundDuration);
    startedAt = room.Get(Keys::StartTimeKey, startedAt);
    auto told = room.Get(Keys::TimeState, state);
    if (told == RoomTimeState::StartedAfterCountdown) told = RoomTimeState::Started;
    // This runs at each change of the room's properties, so an unchanged state is skipped;
    // otherwise onMatchStart would be raised again and again. A state without a name is ignored.
    if (told != state && !NameOf(told).empty()) Enter(told);
}

void bl_MatchTimeManager::OnRoomProperties(const ValueTable&) {
    if (!Realtime().IsHost()) ReadRoom();
}

// The host before may have left while the match started, or at the end of a round, together with all who saw it.
void bl_MatchTimeManager::OnHostSwitched(Player& host) {
    const auto match = bl_GameManager::Instance();
    const bool isOver = match && match->GameMatchState() == MatchState::Finishing && !timeIsUp;
    // A countdown ran as a routine on the old host, so the new one starts it afresh. If the match
    // is running, nothing is needed: the start time is in the room.
    if (host.IsMe() && (state == RoomTimeState::None || state == RoomTimeState::Countdown || isOver)) Init();
}

// --- The end ---

void bl_MatchTimeManager::FinishRound(RoundFinishCause cause) {
    const auto match = bl_GameManager::Instance();
    if (timeIsUp || !isRoomReady() || (match && match->GameMatchState() == MatchState::Finishing)) return;
    // The callback takes over before anything is marked as ended. GameFinish passes it by and
    // always goes on to the end below.
    if (cause != RoundFinishCause::GameFinish && finishRoundCallback) return finishRoundCallback(cause);
    const auto settings = bl_RoomSettings::Instance();
    const RoundStyle style = settings ? settings->CurrentRoomInfo.roundStyle : RoundStyle::OneMacht;
    Log::Info("Round Finish (" + std::string(NameOf(cause)) + "), mode: " + std::string(NameOf(style)));
    // Set before the event, so that a listener that calls FinishRound again is turned away.
    timeIsUp = true;
    bl_EventHandler::onRoundEnd->Raise();
    if (match) match->OnGameTimeFinish(cause == RoundFinishCause::GameFinish);
    countDown = StartRoutine(FinalCountdown());
}

Routine bl_MatchTimeManager::FinalCountdown() {
    // With a countdown of 3 the screen shows 3, 2 and 1, a second each. With 0 the game finishes
    // at once.
    for (int left = bl_GameData::Instance().afterMatchCountdown; left > 0; --left) {
        if (const auto screen = bl_RoundFinishScreen::Instance()) screen->SetCountdown(left);
        co_await Seconds(1);
    }
    FinishGame();
}

void bl_MatchTimeManager::FinishGame() {
    const auto settings = bl_RoomSettings::Instance();
    if (settings && settings->CurrentRoomInfo.roundStyle != RoundStyle::OneMacht)
        StartNewRound({});
    else if (NetCore* core = NetCore::Instance())
        core->ExitOnlineSessionToMainMenu();
}

void bl_MatchTimeManager::StartNewRound(const NewRoundOptions& options) {
    // A new round may be asked for while a countdown still runs, which would later finish the game
    // a second time.
    countDown.Stop();
    timeIsUp = false;
    if (const auto screen = bl_RoundFinishScreen::Instance()) screen->Hide();
    if (const auto settings = bl_RoomSettings::Instance(); settings && !options.KeepData) settings->ResetRoom();
    // The state is usually still Started here. Both ways enter it again to raise onMatchStart for
    // the new round, which ReadRoom would not do for an unchanged state.
    if (Realtime().IsHost())
        Begin();
    else
        Enter(RoomTimeState::Started);
    const auto match = bl_GameManager::Instance();
    if (!match) return;
    match->GameFinish = false;
    if (!options.KeepData) match->DestroyPlayer(true);
    if (options.RespawnPlayer) match->SpawnPlayer(myTeam());
}

}  // namespace game::TarnwickOnline
