#pragma once

#include <memory>

#include "engine/base/Component.h"
#include "engine/input/InputActions.h"

namespace game::Ombrevo::Kestrune {

// Connects the actions of assets/input/character.json to the character on the same object: reload, aim, run, crouch,
// grenade, melee and others. Fire, look, move and jump come from the controls on the screen instead.
class CharacterControls : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    template <class T> void Bind(const char* action, T* target, void (T::*handler)(const ActionContext&));

    std::shared_ptr<InputActions> actions;
};

}  // namespace game::Ombrevo::Kestrune
