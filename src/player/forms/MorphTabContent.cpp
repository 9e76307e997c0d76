#include "player/forms/MorphTabContent.h"

#include "player/PlayerMorphHandler.h"
#include "player/forms/MorphChooseButton.h"

namespace game {

void MorphTabContent::Initialize() {
    if (_initialized) return;
    _initialized = true;
    for (MorphChooseButton* button : GetComponentsInChildren<MorphChooseButton>(true)) {
        _morphChooseButtons.emplace_back(button);
        button->SetOnSelectedCallback([this, button] { OnButtonSelected(*button); });
    }
}

void MorphTabContent::Start() {
    Initialize();
    SelectDefaultButton();
}

Task<> MorphTabContent::SelectDefaultButton() {
    Initialize();
    if (!_morphChooseButtons.empty() && _morphChooseButtons.front())
        co_await _morphChooseButtons.front()->SetCurrentObject();
    else if (PlayerMorphHandler* handler = PlayerMorphHandler::Instance())
        handler->TransformIntoType(MorphType::Default);
}

void MorphTabContent::OnButtonSelected(MorphChooseButton& button) {
    if (_currentMorphButton && _currentMorphButton != &button) _currentMorphButton->HideFrame();
}

}  // namespace game
