#pragma once

#include "engine/ui/InputField.h"

namespace game {

// Keeps the end of a long text in view while it is typed.
class InputFieldAutoScroll : public Component {
public:
    Ref<InputField> inputField;
    void Start() override;

private:
    void Scroll(const std::string& text);
};

}  // namespace game
