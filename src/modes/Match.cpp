#include "modes/Match.h"

#include <algorithm>
#include <cmath>

#include "actors/CombatActorBase.h"
#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/KeptByRoom.h"

namespace game {

// --- Properties of the room ---

Match::Place::Place(int view, const char* phase, const char* end, const char* counts)
    : view(view), phase(phase), end(end), counts(counts) {
    KeptByMatch(view, {phase, end, counts});
}

// Key of the number of changes, by which two tables can be compared quickly.
static const Value changesKey = "#";

bool Match::ReadRoom() {
    const Room* room = Realtime().CurrentRoom();
    const Place& place = KeptAt();
    if (!room || !room->Properties().Has(place.phase)) return false;
    phase = room->Get<int>(place.phase);
    end = room->Get<double>(place.end);
    const Value* known = room->Properties().Find(place.counts);
    const ValueTable* table = known ? known->If<ValueTable>() : nullptr;
    if (table && table->Get<int>(changesKey) != counts.Get<int>(changesKey)) counts = *table;
    return true;
}

void Match::WriteRoom() {
    if (std::exchange(countsChanged, false)) counts.Set(changesKey, counts.Get<int>(changesKey) + 1);
    if (!std::exchange(changed, false)) return;
    const Place& place = KeptAt();
    if (Room* room = Realtime().CurrentRoom())
        room->SetProperties({{place.phase, phase}, {place.end, end}, {place.counts, counts}});
}

// --- The course of the match ---

Match::Match() {
    CombatActorBase::OnSpawned->Add(*this, &Match::HearSpawned);
    CombatActorBase::OnDie->Add(*this, &Match::HearDied);
}

void Match::Wake() {
    auto* view = GetComponent<NetworkView>();
    if (!view) view = &gameObject.AddComponent<NetworkView>();
    if (!view->Id()) view->SetId(KeptAt().view);
}

double Match::Now() { return Realtime().InRoom() ? Realtime().ServerTime() : Time().Now(); }

double Match::TimeLeft() const { return end > 0 ? std::max(end - Now(), 0.0) : 0; }

int Match::Players() const {
    const Room* room = Realtime().CurrentRoom();
    return room ? room->PlayerCount() : 1;
}

void Match::EnterPhase(int next, double seconds) {
    if (!DecidesHere()) return;
    phase = next;
    end = seconds > 0 ? Now() + seconds : 0;
    changed = true;
}

void Match::Keep(std::string_view name, Value value) {
    const Value* old = Find(name);
    if (!DecidesHere() || (old && *old == value)) return;
    counts.Set(name, std::move(value));
    changed = countsChanged = true;
}

void Match::LateUpdate() {
    const bool decides = View().IsMine(), decidedBefore = std::exchange(decided, decides);
    if (!decides || !decidedBefore) {
        if (decidedBefore) counts = {};  // reads them again, as the room may not have accepted the last changes
        const bool known = ReadRoom();
        if (!decides) {
            if (IsTimeToLook()) TakeOverIfNeeded();
            if (known) Show();
            return;
        }
        known ? OnTakenOver() : Begin();
    }
    if (end > 0 && Now() >= end) {
        end = 0;
        changed = true;
        OnTimeUp();
    }
    Decide();
    if (IsTimeToLook()) TakeCompanions();
    WriteRoom();
    Show();
}

void Match::Show() {
    if (std::exchange(shownPhase, phase) != phase) OnPhase();
    const int changes = counts.Get<int>(changesKey);
    if (std::exchange(shownChanges, changes) != changes) OnCounted();
}

// --- Which device runs the match ---

static bool IsAway(const Player& player) {
    return std::ranges::any_of(RightsInRooms().away, [&](const Value& key) { return player.Get<bool>(key); });
}

// Returns true at most four times a second: a request for control takes a moment to be answered.
bool Match::IsTimeToLook() {
    if (!Realtime().InRoom() || Time().RealNow() < nextLook) return false;
    nextLook = Time().RealNow() + 0.25;
    return true;
}

void Match::TakeCompanions() const {
    for (const Ref<NetworkView>& companion : companions)
        if (companion && !companion->IsMine() && Controls(*companion)) companion->TakeOwnership();
}

// Takes over the match if the device that ran it is gone or away, and the local player has been here longest of all who
// aren't away.
void Match::TakeOverIfNeeded() {
    const Room* room = Realtime().CurrentRoom();
    const Player* controller = room->Find(View().Controller());
    if (controller && !IsAway(*controller)) return;
    const auto next = std::ranges::find_if(room->Players(), [](const Player* each) { return !IsAway(*each); });
    if (next == room->Players().end() || !(*next)->IsMe()) return;
    TakeCompanions();
    View().TakeOwnership();
}

// --- Actors ---

void Match::HearSpawned(CombatActorBase* actor) {
    if (IsActiveAndEnabled()) OnActorAppeared(*actor);
}

void Match::HearDied(CombatActorBase* actor) {
    if (IsActiveAndEnabled()) OnActorDied(*actor);
}

// --- Counts by number ---

void Match::Tally::Add(int number, int more) {
    ValueTable all = counts;
    all.Set(number, all.Get<int>(number) + more);
    counts = all;
}

void Match::Tally::Forget(int number) {
    ValueTable all = counts;
    if (all.Remove(number)) counts = all;
}

int Match::Tally::Total() const {
    int total = 0;
    for (const auto& [number, count] : counts.Get()) total += count.To<int>().value_or(0);
    return total;
}

}  // namespace game
