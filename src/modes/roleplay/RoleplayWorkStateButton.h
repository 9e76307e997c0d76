#pragma once

#include <string>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// Tells whether the player wants to be offered jobs, and changes it.
class RoleplayWorkStateButton : public Component {
public:
    Ref<Text> stateText;
    Ref<Image> stateIcon;
    SpriteRef workStateSprite, restStateSprite;
    std::string workStateLabel = "Work", restStateLabel = "Rest";

    void ToggleWorkRestState();

    void OnEnable() override { Redraw(); }
    void Start() override { Redraw(); }  // the jobs are there by now

private:
    void Redraw();
};

}  // namespace game
