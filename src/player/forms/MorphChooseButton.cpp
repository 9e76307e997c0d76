#include "player/forms/MorphChooseButton.h"

#include "player/PlayerMorphHandler.h"

namespace game {

Task<> MorphChooseButton::SetCurrentObject() {
    SetActiveFrame();
    if (PlayerMorphHandler* handler = PlayerMorphHandler::Instance()) handler->TransformIntoType(MorphType);
    if (_onSelected) _onSelected();
    co_return;
}

void MorphChooseButton::SetUsable(bool usable) {
    if (_inactiveDark) _inactiveDark->SetActive(!usable);
    if (Button* tapped = GetComponent<Button>()) tapped->SetInteractable(usable);
}

}  // namespace game
