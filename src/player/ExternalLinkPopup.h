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
    Ref<GameObject> _root;
    Ref<Button> _closeButton, _openLinkButton, _backgroundButton;
    Ref<AlphaSwitcher> _alphaSwitcher;

    // Calls `onConfirm` or `onReject` when the player has chosen.
    void Open(std::string link, std::function<void()> onConfirm, std::function<void()> onReject);
    void Close();

    void AwakeSingleton() override;

private:
    void CloseButtonClicked();
    void OpenLink();

    std::string _linkUrl;
    std::function<void()> _onConfirm, _onReject;
};

}  // namespace game
