#pragma once

#include "engine/ui/InputField.h"

namespace engine {

// Keeps the cursor in view, where a text is longer than its field, and else its end.
class InputFieldAutoScroll : public Component {
public:
    Ref<InputField> inputField;
    void Start() override;
    void Update() override;

private:
    void Scroll();
};

}  // namespace engine
