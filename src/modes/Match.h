#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Value.h"
#include "engine/net/NetworkView.h"

namespace game {

class CombatActorBase;

// The base of what runs a match: phases that follow each other, and what is counted. A mode says what happens when:
//
//     class Hunt : public Match {
//         enum Phase { Waiting, Round, Over };
//         Kept<int> fallen{*this, "fallen"};
//
//         const Place& KeptAt() const override { return place; }
//         void Decide() override { if (Is(Waiting) && Players() >= 2) Enter(Round, 60); }
//         void OnTimeUp() override { Enter(Over); }
//         void OnActorDied(CombatActorBase&) override { if (Is(Round)) fallen += 1; }
//     };
//
// In a room one device decides: the one that controls the match's network view, as a rule the host's. What it decides
// is kept in the room, so that all see the same, whoever comes late reads it, and the next in line goes on from there
// when the one who decides leaves, pauses or watches an ad. Without a room the match works alone.
//
// A frame's decisions apply together, at its end, here as on all other devices.
class Match : public NetworkComponent {
public:
    // Where a room keeps a match: properties that only who controls the view writes. Each mode has one:
    //
    //     static inline const Place place{FixedView::Soccer, "Soccer.Phase", "Soccer.End", "Soccer.Counts"};
    struct Place {
        Place(int view, const char* phase, const char* end, const char* counts);

        const int view;      // its fixed id
        const Value phase;   // a number
        const Value end;     // of the phase, in seconds of the server's time; 0: it has none
        const Value counts;  // a table of all that is kept besides
    };
    template <class T> class Kept;
    class Tally;

    // Every match begins in phase 0, which has no end.
    template <class P = int> P CurrentPhase() const { return P(phase); }
    template <class P> bool Is(P which) const { return phase == int(which); }
    double TimeLeft() const;  // seconds of the phase; 0 if it has no end
    int Players() const;      // in the room; 1 without
    bool DecidesHere() const { return View().IsMine(); }

    void Wake() override;
    void LateUpdate() final;

protected:
    Match();
    Match(const Match&) = delete;
    virtual const Place& KeptAt() const = 0;

    // Entering the phase that is on only sets its end anew.
    template <class P> void Enter(P next, double seconds = 0) { EnterPhase(int(next), seconds); }
    // Other views that the device controls which decides: of panels, a doll, a boss.
    std::vector<Ref<NetworkView>> companions;

    // --- Where it is decided ---
    virtual void Begin() {}        // once in a room
    virtual void Decide() {}       // every frame
    virtual void OnTimeUp() {}     // the phase is over; it stays until another is entered
    virtual void OnTakenOver() {}  // another device decided until now
    // --- Everywhere ---
    virtual void OnPhase() {}    // another phase has begun, or this player has come in the middle of it
    virtual void OnCounted() {}  // something that is kept has changed
    // What is kept changes only where it is decided, so these can count without asking who they are.
    virtual void OnActorAppeared(CombatActorBase&) {}
    virtual void OnActorDied(CombatActorBase&) {}

private:
    static double Now();  // the server's, or without a room the game's
    void EnterPhase(int next, double seconds);
    bool ReadRoom();
    void WriteRoom();
    bool LooksAround();
    void StepIn();
    void TakeCompanions() const;
    void Show();
    const Value* Find(std::string_view name) const { return counts.Find(name); }
    void Keep(std::string_view name, Value value);
    void HearSpawned(CombatActorBase* actor);
    void HearDied(CombatActorBase* actor);

    int phase = 0;
    double end = 0;
    ValueTable counts;                           // with the number of their changes
    bool changed = true, countsChanged = false;  // in this frame, by this device
    int shownPhase = -1, shownChanges = -1;
    bool decided = false;
    double nextLook = 0;  // own real time
};

// A value that the match keeps, to be read like a member. Setting it counts only on the device that decides.
template <class T> class Match::Kept {
public:
    Kept(Match& match, std::string_view name, T first = {}) : match(match), name(name), first(std::move(first)) {}
    Kept(const Kept&) = delete;

    T Get() const {
        const Value* value = match.Find(name);
        return value ? value->To<T>().value_or(first) : first;
    }
    operator T() const { return Get(); }
    Kept& operator=(const T& value) {
        match.Keep(name, value);
        return *this;
    }
    Kept& operator+=(const T& more) { return *this = Get() + more; }

private:
    Match& match;
    const std::string name;
    const T first;
};

// Counts by number: the goals of each team, the kills of each player, or, by the ids of their views, who has fallen.
class Match::Tally {
public:
    Tally(Match& match, std::string_view name) : counts(match, name) {}

    int Of(int number) const { return counts.Get().Get<int>(number); }
    void Add(int number, int more = 1);
    void Forget(int number);
    void Clear() { counts = {}; }
    int Total() const;
    int Size() const { return int(counts.Get().Size()); }  // how many have any

private:
    Kept<ValueTable> counts;
};

}  // namespace game
