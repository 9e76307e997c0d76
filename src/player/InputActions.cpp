#include "player/InputActions.h"

#include <algorithm>
#include <stdexcept>

#include "engine/data/Resources.h"

namespace game::BrevaltCOnline {

template <class Found> static Found& Need(Found* found, std::string_view name) {
    if (!found) throw std::runtime_error("the input actions lack \"" + std::string(name) + "\"");
    return *found;
}

template <class Listener>
ListenedMap<Listener>::ListenedMap(engine::InputActions& asset, const char* name)
    : map(Need(asset.FindMap(name), name)) {}

template <class Listener> InputAction& ListenedMap<Listener>::Bind(const char* name, Method method) {
    InputAction& action = Need(map.FindAction(name), name);
    methods.emplace_back(&action, method);
    return action;
}

template <class Listener> void ListenedMap<Listener>::AddCallbacks(Listener& listener) {
    std::erase_if(listeners, [](const auto& known) { return !known.first; });
    if (std::ranges::any_of(listeners, [&](const auto& known) { return known.first == &listener; })) return;
    Events events;
    for (const auto& [action, method] : methods)
        for (Event<ActionContext>* event : {&action->OnStarted, &action->OnPerformed, &action->OnCanceled})
            events.emplace_back(event, event->Add(dynamic_cast<Object&>(listener),
                                                  [to = &listener, method = method](const ActionContext& context) {
                                                      (to->*method)(context);
                                                  }));
    listeners.emplace_back(listener, std::move(events));
}

template <class Listener> void ListenedMap<Listener>::RemoveCallbacks(Listener& listener) {
    const auto known = std::ranges::find_if(listeners, [&](const auto& entry) { return entry.first == &listener; });
    if (known == listeners.end()) return;
    Unregister(known->second);
    listeners.erase(known);
}

template <class Listener> void ListenedMap<Listener>::SetCallbacks(Listener& listener) {
    for (const auto& [known, events] : std::exchange(listeners, {})) Unregister(events);
    AddCallbacks(listener);
}

template class ListenedMap<InputActions::IPlayerActions>;
template class ListenedMap<InputActions::IBuildingActions>;
template class ListenedMap<InputActions::IUIActions>;

InputActions::PlayerActions::PlayerActions(engine::InputActions& asset)
    : ListenedMap(asset, "Player"),
      Move(Bind("Move", &IPlayerActions::OnMove)),
      Look(Bind("Look", &IPlayerActions::OnLook)),
      Jump(Bind("Jump", &IPlayerActions::OnJump)) {}

InputActions::BuildingActions::BuildingActions(engine::InputActions& asset)
    : ListenedMap(asset, "Building"),
      Destruction(Bind("Destruction", &IBuildingActions::OnDestruction)),
      Placement(Bind("Placement", &IBuildingActions::OnPlacement)),
      Validate(Bind("Validate", &IBuildingActions::OnValidate)),
      Edition(Bind("Edition", &IBuildingActions::OnEdition)),
      Cancel(Bind("Cancel", &IBuildingActions::OnCancel)),
      Scroll(Bind("Scroll", &IBuildingActions::OnScroll)),
      Rotate(Bind("Rotate", &IBuildingActions::OnRotate)) {}

InputActions::UIActions::UIActions(engine::InputActions& asset)
    : ListenedMap(asset, "UI"),
      CircularMenu(Bind("CircularMenu", &IUIActions::OnCircularMenu)),
      Validate(Bind("Validate", &IUIActions::OnValidate)),
      Cancel(Bind("Cancel", &IUIActions::OnCancel)),
      Select(Bind("Select", &IUIActions::OnSelect)) {}

InputActions::InputActions()
    : asset(engine::InputActions::FromJson(
          Need(Resources().Load<std::string>("input/building").get(), "input/building"))),
      Player(*asset),
      Building(*asset),
      UI(*asset) {}

const ControlScheme& InputActions::Scheme(std::string_view name) const {
    const auto found = std::ranges::find(asset->schemes, name, &ControlScheme::name);
    return Need(found == asset->schemes.end() ? nullptr : &*found, name);
}

}  // namespace game::BrevaltCOnline
