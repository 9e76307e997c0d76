#pragma once

#include <memory>
#include <typeinfo>
#include <vector>

#include "engine/Forward.h"

namespace game {

// One behaviour of something that behaves in one way at a time.
class IState {
public:
    virtual ~IState() = default;
    virtual void Enter() {}
    virtual void Tick() {}       // every frame
    virtual void FixedTick() {}  // every physics step
    virtual void LateTick() {}
    virtual void Exit() {}
    virtual void Cleanup() {}  // the owner is torn down
};

// A state that also hears what stays in its owner's trigger and what leaves it.
class IExtendedState : public IState {
public:
    virtual void OnTriggerStay(Collider&) {}
    virtual void OnTriggerExit(Collider&) {}
};

// A state that is told something when it is entered.
template <class Payload> class IPayloadedState {
public:
    virtual ~IPayloadedState() = default;
    virtual void Enter(const Payload& payload) = 0;
};
// The same for states of actors.
template <class Payload> using IPayloadedExtendedState = IPayloadedState<Payload>;

enum class StateLookup {
    Exact,      // only the class that was asked for
    OrDerived,  // also a subclass; the first one in the table
};

// One object a state, built once and entered again and again; one of them, or none, is active. Entering the active
// state leaves it and enters it anew. Entering a state that is not in the table leaves the machine without one.
template <class State, StateLookup lookup> class StateMachine {
public:
    void Add(std::unique_ptr<State> state) { states.push_back(std::move(state)); }

    template <class S> S* GetState() const {
        for (auto& state : states) {
            if constexpr (lookup == StateLookup::OrDerived) {
                if (auto* found = dynamic_cast<S*>(state.get())) return found;
            } else if (typeid(*state) == typeid(S)) {
                return static_cast<S*>(state.get());
            }
        }
        return nullptr;
    }
    template <class S> void Enter() {
        if (IState* state = ChangeState<S>()) state->Enter();
    }
    template <class S, class Payload> void Enter(const Payload& payload) {
        if (IPayloadedState<Payload>* state = ChangeState<S>()) state->Enter(payload);
    }
    State* ActiveState() const { return active; }

protected:
    template <class S> S* ChangeState() {
        if (active) active->Exit();
        S* state = GetState<S>();
        active = state;
        return state;
    }

    std::vector<std::unique_ptr<State>> states;
    State* active = nullptr;
};

}  // namespace game
