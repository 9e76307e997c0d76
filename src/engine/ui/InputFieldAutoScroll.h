#pragma once

#include "engine/ui/InputField.h"

namespace engine {

// Keeps the end of a text that is longer than its field in view.
class InputFieldAutoScroll : public Component {
public:
    Ref<InputField> inputField;
    void Start() override;

private:
    void Scroll();
};

}  // namespace engine
