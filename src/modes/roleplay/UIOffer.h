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
    Ref<CanvasGroup> _canvasGroup;  // its object is the pop-up
    Ref<Button> _confirmButton, _rejectButton;
    float _fateOutTime = 0.2f;  // seconds

    // A plate at the left of the play screen, below the player's health, with its texts and both buttons. Also keys and
    // pads reach them. The texts are "Title" and "Text".
    static UIOffer& Build(GameObject& screen, const std::string& name, SpriteRef icon, std::string_view title,
                          std::string_view text, std::string_view confirm);

    // Says what the buttons do from now on; either may do nothing.
    void Initialize(std::function<void()> onConfirm, std::function<void()> onReject);
    void Show();
    void AskAnew();  // it asks something else now: see NewQuestion
    void Hide();
    bool IsShown() const { return _shown; }

private:
    bool _shown = false;
};

}  // namespace game
