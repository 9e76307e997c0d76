#include "online/session/hud/bl_ConfirmationWindow.h"

#include "menu/MenuKit.h"

namespace game::TarnwickOnline {

bl_ConfirmationWindow& bl_ConfirmationWindow::Add(GameObject& screen) {
    using namespace MenuKit;
    GameObject& plate = Window(screen, "KeyQuestion", "Sure?", {640, 320}).gameObject;
    Text& text = Widgets::Label(plate, "Text", "", 26);
    text.GetRect().Pin(Middle, {0, 14}, {560, 120});
    const auto answer = [&](const char* name, const char* label, float x, Color color) -> Button& {
        Button& button = BigButton(plate, name, label, nullptr, color);
        RectOf(button).Pin(Bottom, {x, 24}, {220, 68});
        return button;
    };
    auto& question = screen.AddComponent<bl_ConfirmationWindow>();
    question.content = *plate.Parent();
    question.descriptionText = text;
    answer("KeyQuestionYes", "Yes", -120, Widgets::Accent).OnClick.Add(question, &bl_ConfirmationWindow::Confirm);
    answer("KeyQuestionNo", "No", 120, Key).OnClick.Add(question, &bl_ConfirmationWindow::Cancel);
    question.content->SetActive(false);
    return question;
}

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

// The answer is copied first, as it may ask the next question.
void bl_ConfirmationWindow::Close(const std::function<void()>& answer) {
    const auto action = answer;
    content->SetActive(false);
    if (action) action();
}

}  // namespace game::TarnwickOnline
