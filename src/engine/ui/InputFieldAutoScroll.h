#pragma once

#include "engine/ui/InputField.h"

namespace engine {

// Scrolls a text that is longer than its field, so that the cursor stays in view.
class InputFieldAutoScroll : public Component {
public:
    Ref<InputField> inputField;
    void Start() override;
    void Update() override;

private:
    void Scroll();
};

}  // namespace engine
