#pragma once

#include <functional>
#include <string>

#include "engine/render/Texture.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

// A small pop-up over the play screen that asks one question: the player confirms or rejects. It fades in and out.
class UIOffer : public Component {
public:
    Ref<CanvasGroup> _canvasGroup;  // belongs to the object that is shown and hidden
    Ref<Button> _confirmButton, _rejectButton;
    float _fateOutTime = 0.2f;  // seconds

    // Builds a pop-up at the left of the play screen, below the player's health, with two texts named "Title" and
    // "Text", and two buttons that also work by keys and gamepads.
    static UIOffer& Build(GameObject& screen, const std::string& name, SpriteRef icon, std::string_view title,
                          std::string_view text, std::string_view confirm);

    // Sets what the buttons do. An empty function does nothing.
    void Initialize(std::function<void()> onConfirm, std::function<void()> onReject);
    void Show();
    void AskAnew();  // call it when the question changes: the buttons then ignore presses for a second, see NewQuestion
    void Hide();
    bool IsShown() const { return _shown; }

private:
    bool _shown = false;
};

}  // namespace game
