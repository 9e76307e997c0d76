#pragma once

#include <functional>
#include <string>

#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Asks the player to confirm something, or tells him something.
class bl_ConfirmationWindow : public Component {
public:
    Ref<Text> descriptionText, confirmationText;
    Ref<GameObject> content;

    // Adds a window over all of the screen, closed at first. Enter answers Yes, Escape No.
    static bl_ConfirmationWindow& Add(GameObject& screen);

    void AskConfirmation(const std::string& question, std::function<void()> confirm, std::function<void()> cancel = {});
    void ShowMessage(const std::string& message);
    void SetConfirmationText(const std::string& label) { confirmationText->SetText(label); }
    void Confirm();
    void Cancel();

private:
    void Close(const std::function<void()>& answer);

    std::function<void()> onConfirm, onCancel;
};

}  // namespace game::TarnwickOnline
