#pragma once

#include <functional>
#include <string>

#include "core/Singleton.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// A button over the game that says what the player can do here, and with which key.
class bl_InputInteractionIndicator : public Singleton<bl_InputInteractionIndicator> {
public:
    bool forceUpperCase = true;  // writes the name of the key in capitals
    Ref<GameObject> content;
    Ref<Text> inputNameText, descriptionText;

    void ShowIndication(const std::string& inputName, const std::string& description, std::function<void()> onClick);
    void SetActive(bool active) { content->SetActive(active); }
    // Does nothing unless the button shows this description. Capitals make no difference.
    void SetActiveIfSame(bool active, const std::string& description);
    void OnClick();

    void OnEnable() override;
    void OnDisable() override;

private:
    void Hide() { SetActive(false); }

    std::function<void()> onClickCallback;
};

}  // namespace game::TarnwickOnline
