#pragma once

#include "engine/base/Component.h"

namespace game {

class VariantButton;

// Where the player puts a character of his own together.
class ModEditor : public Component {
public:
    virtual void SelectVariant(VariantButton& variant) = 0;
};

}  // namespace game
