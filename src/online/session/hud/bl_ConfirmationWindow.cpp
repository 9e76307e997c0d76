#include "online/session/hud/bl_ConfirmationWindow.h"

namespace game::TarnwickOnline {

void bl_ConfirmationWindow::AskConfirmation(const std::string& question, std::function<void()> confirm,
                                            std::function<void()> cancel) {
    if (question.empty()) return;
    onConfirm = std::move(confirm);
    onCancel = std::move(cancel);
    descriptionText->SetText(question);
    content->SetActive(true);
}

void bl_ConfirmationWindow::ShowMessage(const std::string& message) { AskConfirmation(message, {}); }

void bl_ConfirmationWindow::Confirm() { Close(onConfirm); }
void bl_ConfirmationWindow::Cancel() { Close(onCancel); }

// The answer may ask the next question.
void bl_ConfirmationWindow::Close(const std::function<void()>& answer) {
    const auto action = answer;
    content->SetActive(false);
    if (action) action();
}

}  // namespace game::TarnwickOnline
