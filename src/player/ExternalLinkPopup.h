#pragma once

#include <functional>
#include <string>

#include "core/Singleton.h"
#include "engine/ui/Button.h"
#include "scene/AlphaSwitcher.h"

namespace game {

// Asks before the game opens a page in the browser.
class ExternalLinkPopup : public NewestSingleton<ExternalLinkPopup> {
public:
    Ref<GameObject> content;
    Ref<AlphaSwitcher> alphaSwitcher;
    Ref<Button> confirmButton, rejectButton, backgroundButton;

    void Open(std::string newLink, std::function<void()> onConfirm, std::function<void()> onReject);

    void AwakeSingleton() override;
    void OnDestroy() override;

private:
    void Confirm();
    void Reject();

    std::string link;
    std::function<void()> confirm, reject;
};

}  // namespace game
