#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Value.h"
#include "engine/net/NetworkView.h"

namespace game {

class CombatActorBase;

// The base of classes that run a match. It keeps the current phase and values such as scores. A mode overrides what
// happens when:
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
// In a room one device runs the match: the one that controls the match's network view, normally the host's. Its
// decisions are kept in properties of the room. All players see the same, players who join late can read them, and
// another device can continue when the one that runs the match leaves, pauses or watches an ad. Without a room the
// match runs on this device.
//
// Changes made during a frame take effect together at its end, on this device and on all others.
class Match : public NetworkComponent {
public:
    // The properties in which a room keeps the match. Only the device that controls the view may write them. Each mode
    // has one:
    //
    //     static inline const Place place{FixedView::Soccer, "Soccer.Phase", "Soccer.End", "Soccer.Counts"};
    struct Place {
        Place(int view, const char* phase, const char* end, const char* counts);

        const int view;      // id of the match's network view
        const Value phase;   // number of the current phase
        const Value end;     // end of the phase in seconds of server time; 0: it has no end
        const Value counts;  // table of all other values
    };
    template <class T> class Kept;
    class Tally;

    // Every match begins in phase 0, which has no end.
    template <class P = int> P CurrentPhase() const { return P(phase); }
    template <class P> bool Is(P which) const { return phase == int(which); }
    double TimeLeft() const;  // remaining seconds of the phase; 0 if it has no end
    int Players() const;      // number of players in the room; 1 without a room
    // Whether this device runs the match, and has read what another one has decided before.
    bool DecidesHere() const { return decided && View().IsMine(); }

    void Wake() override;
    void LateUpdate() final;

protected:
    Match();
    Match(const Match&) = delete;
    virtual const Place& KeptAt() const = 0;

    // Entering the current phase again only changes its end.
    template <class P> void Enter(P next, double seconds = 0) { EnterPhase(int(next), seconds); }
    // Further network views that the device which runs the match also has to control, such as a panel or a boss.
    std::vector<Ref<NetworkView>> companions;
    // Returns false for a companion that is left to the other players for now.
    virtual bool Controls(const NetworkView& /*companion*/) const { return true; }

    // --- Called on the device that runs the match ---
    virtual void Begin() {}        // once, when the room has no match yet
    virtual void Decide() {}       // in every frame
    virtual void OnTimeUp() {}     // the phase has ended; it remains the current one until another is entered
    virtual void OnTakenOver() {}  // this device now runs the match instead of another
    // --- Called on all devices ---
    virtual void OnPhase() {}    // the phase has changed, or this player has joined during a phase
    virtual void OnCounted() {}  // a value of the match has changed
    // These may change values without checking DecidesHere(): on other devices that has no effect.
    virtual void OnActorAppeared(CombatActorBase&) {}
    virtual void OnActorDied(CombatActorBase&) {}

private:
    static double Now();  // server time in a room, otherwise game time
    void EnterPhase(int next, double seconds);
    bool ReadRoom();
    void WriteRoom();
    bool IsTimeToLook();
    void TakeOverIfNeeded();
    void TakeCompanions() const;
    void Show();
    const Value* Find(std::string_view name) const { return counts.Find(name); }
    void Keep(std::string_view name, Value value);
    void HearSpawned(CombatActorBase* actor);
    void HearDied(CombatActorBase* actor);

    int phase = 0;
    double end = 0;
    ValueTable counts;                           // all kept values, with the number of changes to them
    bool changed = true, countsChanged = false;  // in this frame, by this device
    int shownPhase = -1, shownChanges = -1;
    bool decided = false;
    double nextLook = 0;  // real time of the next look at who controls the views
};

// A value of the match that can be read like a plain member. Setting it has an effect only on the device that runs the
// match.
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

// Counts by number, such as the goals of each team or the kills of each player. Actors are counted by the ids of their
// network views.
class Match::Tally {
public:
    Tally(Match& match, std::string_view name) : counts(match, name) {}

    int Of(int number) const { return counts.Get().Get<int>(number); }
    void Add(int number, int more = 1);
    void Forget(int number);
    void Clear() { counts = {}; }
    int Total() const;
    int Size() const { return int(counts.Get().Size()); }  // number of entries

private:
    Kept<ValueTable> counts;
};

}  // namespace game
