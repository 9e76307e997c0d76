#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game {

class VariantButton;

// Where the player puts a character of his own together.
class ModEditor : public Component {
public:
    Event<> OnOverwrite, OnDelete;  // a stored character or weapon was changed, or is gone

    virtual void SelectVariant(VariantButton& variant) = 0;
};

}  // namespace game
