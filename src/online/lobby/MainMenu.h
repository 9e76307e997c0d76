#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// The parts of the main menu that belong to the online game: whether the player may play online from his country, and
// the name that others see.
class MainMenu : public TarnwickOnline::Singleton<MainMenu> {
public:
    // Setting with the countries that may not play online.
    static constexpr const char* MultiplayerCountryRemoteConfigKey = "MULT_BLACKLIST";
    static constexpr size_t shortestNickname = 4, longestNickname = 24;  // letters

    Ref<GameObject> _changeNicknamePopup;
    Ref<InputField> _nicknameField;
    Ref<Button> _saveNicknameButton;
    Ref<GameObject> _nicknameWarning;  // says how many letters it takes, while there are too few

    bool IsMultiplayerEnabled = true;
    // Shows or hides everything in the menu that leads to other players.
    void SetMultiplayerAvailability(bool enabled);

    void ShowChangeNicknamePopup(bool show);
    void CheckNicknameLimits();
    void ChangeNickname();

    void Start() override;

private:
    Routine CheckCountry();
};

// A button that shows the player's name and lets him change it.
class NicknameHolder : public Component {
public:
    Ref<Text> label;

    static void Build(GameObject& home);  // at the upper right corner of `home`
    void RedrawNicknameHolder();
    void Start() override;
};

}  // namespace game::TarnwickOnline
