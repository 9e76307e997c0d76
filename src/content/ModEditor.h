#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"

namespace game {

class VariantButton;

// Where the player puts a character or a weapon of his own together.
class ModEditor : public SingletonHolder<ModEditor> {
public:
    Event<> OnOverwrite, OnDelete;  // a stored character or weapon was changed, or is gone

    // Open it: for an enemy or else an ally, for a weapon, for a vorlim.
    virtual void Activate(bool enemy, bool weapon) = 0;
    virtual void ActivateVorlims() = 0;
    virtual void SelectVariant(VariantButton& variant) = 0;
};

}  // namespace game
