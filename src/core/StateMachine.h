#pragma once

#include <memory>
#include <typeinfo>
#include <vector>

#include "engine/Forward.h"

namespace game {

// One of several behaviours of an object, such as walking or fighting. Only one is active at a time.
class IState {
public:
    virtual ~IState() = default;
    virtual void Enter() {}
    virtual void Tick() {}       // every frame
    virtual void FixedTick() {}  // every physics step
    virtual void LateTick() {}
    virtual void Exit() {}
    virtual void Cleanup() {}  // called when the owner is torn down
};

// A state that is also told which colliders stay in its owner's trigger and which leave it.
class IExtendedState : public IState {
public:
    virtual void OnTriggerStay(Collider&) {}
    virtual void OnTriggerExit(Collider&) {}
};

// A state that gets data when it is entered.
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

// Holds one object for each state. They are built once and entered again and again; at most one is active. Entering the
// active state leaves it first. Entering a state that was not added leaves the machine without an active state.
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
