#include "player/ExternalLinkPopup.h"

#include "core/LoggerHelper.h"
#include "engine/platform/Platform.h"

namespace game {

void ExternalLinkPopup::AwakeSingleton() {
    if (confirmButton) confirmButton->OnClick.Add(*this, &ExternalLinkPopup::Confirm);
    for (const auto& button : {rejectButton, backgroundButton})
        if (button) button->OnClick.Add(*this, &ExternalLinkPopup::Reject);
    if (content) content->SetActive(false);
}

void ExternalLinkPopup::Open(std::string newLink, std::function<void()> onConfirm, std::function<void()> onReject) {
    link = std::move(newLink);
    confirm = std::move(onConfirm);
    reject = std::move(onReject);
    if (content) content->SetActive(true);
    if (alphaSwitcher) {
        alphaSwitcher->SetAlpha(0);
        alphaSwitcher->Switch(true);
    }
}

void ExternalLinkPopup::OnDestroy() {
    if (Instance() == this) instance = Ref<ExternalLinkPopup>();
}

void ExternalLinkPopup::Confirm() {
    if (link.find_first_not_of(" \t\r\n") == std::string::npos) {
        LoggerHelper::LogWarning("Link URL is empty.");
        return;
    }
    Platform().OpenLink(link);
    LoggerHelper::Log("Opening link: " + link);
    if (content) content->SetActive(false);
    if (confirm) confirm();
}

void ExternalLinkPopup::Reject() {
    if (content) content->SetActive(false);
    if (reject) reject();
}

}  // namespace game
