#pragma once

#include <functional>
#include <string>

#include "engine/base/Static.h"
#include "engine/ui/Button.h"
#include "scene/AlphaSwitcher.h"

namespace game {

// Asks before the game opens a page in the browser.
class ExternalLinkPopup : public Component {
public:
    static ExternalLinkPopup* Instance() { return instance->Get(); }

    Ref<GameObject> content;
    Ref<AlphaSwitcher> alphaSwitcher;
    Ref<Button> confirmButton, rejectButton;

    void Open(std::string newLink, std::function<void()> onConfirm, std::function<void()> onReject);

    void Wake() override;

private:
    void Confirm();
    void Reject();

    static inline Static<Ref<ExternalLinkPopup>> instance;
    std::string link;
    std::function<void()> confirm, reject;
};

}  // namespace game
