#pragma once

#include <memory>
#include <vector>

#include "engine/input/InputActions.h"

namespace game::BrevaltCOnline {

// A map of input actions, with listeners to all of them. A listener is an object that has one method for each action;
// the method is called when the action starts, is performed and is canceled.
template <class Listener> class ListenedMap {
public:
    InputActionMap& Get() const { return map; }
    operator InputActionMap&() const { return map; }
    bool Enabled() const { return map.Enabled(); }
    void Enable() { map.Enable(); }
    void Disable() { map.Disable(); }

    void AddCallbacks(Listener& listener);     // has no effect if it listens already
    void RemoveCallbacks(Listener& listener);  // has no effect if it doesn't listen
    void SetCallbacks(Listener& listener);     // makes it the only listener

protected:
    using Method = void (Listener::*)(const ActionContext&);

    ListenedMap(engine::InputActions& asset, const char* name);
    InputAction& Bind(const char* action, Method method);

private:
    using Events = std::vector<std::pair<Event<ActionContext>*, Subscription>>;
    static void Unregister(const Events& events) {
        for (const auto& [event, subscription] : events) event->Remove(subscription);
    }

    InputActionMap& map;
    std::vector<std::pair<InputAction*, Method>> methods;
    std::vector<std::pair<Ref<Listener>, Events>> listeners;
};

// The input actions for building in rooms, for the menus of building, and for walking.
class InputActions {
public:
    struct IPlayerActions {
        virtual void OnMove(const ActionContext&) = 0;
        virtual void OnLook(const ActionContext&) = 0;
        virtual void OnJump(const ActionContext&) = 0;
    };
    struct IBuildingActions {
        virtual void OnDestruction(const ActionContext&) = 0;
        virtual void OnPlacement(const ActionContext&) = 0;
        virtual void OnValidate(const ActionContext&) = 0;
        virtual void OnEdition(const ActionContext&) = 0;
        virtual void OnCancel(const ActionContext&) = 0;
        virtual void OnScroll(const ActionContext&) = 0;
        virtual void OnRotate(const ActionContext&) = 0;
    };
    struct IUIActions {
        virtual void OnCircularMenu(const ActionContext&) = 0;
        virtual void OnValidate(const ActionContext&) = 0;
        virtual void OnCancel(const ActionContext&) = 0;
        virtual void OnSelect(const ActionContext&) = 0;
    };
    struct PlayerActions : ListenedMap<IPlayerActions> {
        explicit PlayerActions(engine::InputActions& asset);
        InputAction &Move, &Look, &Jump;
    };
    struct BuildingActions : ListenedMap<IBuildingActions> {
        explicit BuildingActions(engine::InputActions& asset);
        InputAction &Destruction, &Placement, &Validate, &Edition, &Cancel, &Scroll, &Rotate;
    };
    struct UIActions : ListenedMap<IUIActions> {
        explicit UIActions(engine::InputActions& asset);
        InputAction &CircularMenu, &Validate, &Cancel, &Select;
    };

    // Throws std::runtime_error when the asset lacks an action. All maps are disabled at first.
    InputActions();

    const std::shared_ptr<engine::InputActions> asset;
    PlayerActions Player;
    BuildingActions Building;
    UIActions UI;

    const ControlScheme& KeyboardAndMouseScheme() const { return Scheme("Keyboard And Mouse"); }
    const ControlScheme& GamepadScheme() const { return Scheme("Gamepad"); }
    const ControlScheme& XRScheme() const { return Scheme("XR"); }

private:
    const ControlScheme& Scheme(std::string_view name) const;
};

}  // namespace game::BrevaltCOnline
