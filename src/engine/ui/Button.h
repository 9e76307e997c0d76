#pragma once

#include "engine/base/Event.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Button : public Selectable, public HandlesClick {
public:
    Event<> OnClick;

    void OnPointerClick(Pointer&) override {
        if (IsInteractable()) OnClick();
    }
};

}  // namespace engine
