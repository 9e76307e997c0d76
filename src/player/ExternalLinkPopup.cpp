#include "player/ExternalLinkPopup.h"

#include "engine/platform/Platform.h"

namespace game {

void ExternalLinkPopup::AwakeSingleton() {
    if (confirmButton) confirmButton->OnClick.Add(*this, &ExternalLinkPopup::Confirm);
    if (rejectButton) rejectButton->OnClick.Add(*this, &ExternalLinkPopup::Reject);
}

void ExternalLinkPopup::Open(std::string newLink, std::function<void()> onConfirm, std::function<void()> onReject) {
    link = std::move(newLink);
    confirm = std::move(onConfirm);
    reject = std::move(onReject);
    if (content) content->SetActive(true);
    if (alphaSwitcher) alphaSwitcher->Switch(true);
}

void ExternalLinkPopup::Confirm() {
    if (content) content->SetActive(false);
    Platform().OpenLink(link);
    if (confirm) confirm();
}

void ExternalLinkPopup::Reject() {
    if (content) content->SetActive(false);
    if (reject) reject();
}

}  // namespace game
