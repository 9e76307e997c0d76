#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// The main menu as far as others are concerned: whether the player can meet them from his country, and the name by
// which they know him.
class MainMenu : public TarnwickOnline::Singleton<MainMenu> {
public:
    static constexpr const char* MultiplayerCountryRemoteConfigKey = "MULT_BLACKLIST";  // countries without
    static constexpr size_t shortestNickname = 4, longestNickname = 24;                 // letters

    Ref<GameObject> _changeNicknamePopup;
    Ref<InputField> _nicknameField;
    Ref<Button> _saveNicknameButton;

    bool IsMultiplayerEnabled = true;
    // Shows or hides all that leads to others.
    void SetMultiplayerAvailability(bool enabled);

    void ShowChangeNicknamePopup(bool show);
    void CheckNicknameLimits();
    void ChangeNickname();

    void Start() override;

private:
    Routine CheckCountry();
};

// Shows the player's name on a button, by which he changes it.
class NicknameHolder : public Component {
public:
    Ref<Text> label;

    static void Build(GameObject& home);  // at its upper right corner
    void RedrawNicknameHolder();
    void Start() override;
};

}  // namespace game::TarnwickOnline
