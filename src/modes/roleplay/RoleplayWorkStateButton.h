#pragma once

#include <string>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// Shows whether the player wants to be offered jobs, and switches that.
class RoleplayWorkStateButton : public Component {
public:
    Ref<Text> stateText;
    Ref<Image> stateIcon;
    SpriteRef workStateSprite, restStateSprite;
    std::string workStateLabel = "Work", restStateLabel = "Rest";

    void ToggleWorkRestState();

    void OnEnable() override { Redraw(); }
    void Start() override { Redraw(); }  // repeated here because the QuestManager may not exist in the first OnEnable

private:
    void Redraw();
};

}  // namespace game
