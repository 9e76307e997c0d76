#pragma once

#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "online/session/bl_InputData.h"
#include "online/session/hud/UIListHandler.h"
#include "online/session/hud/bl_ConfirmationWindow.h"

namespace game::TarnwickOnline {

class bl_InputBindingUI;

// Lets the player choose his keys for matches in rooms.
class bl_InputUI : public Component {
public:
    UIListHandler rows;
    Ref<bl_ConfirmationWindow> confirmation;
    Ref<GameObject> applyButton, revertButton;  // shown while there is something to apply
    Ref<GameObject> waiting;                    // covers everything while the window waits for a key

    void BuildRows();
    void Edit(bl_InputBindingUI& row, bool alternative);  // waits for the next key that the player presses
    bool IsWaiting() const { return bool(edited); }
    void Apply();
    void Revert();
    void ChangeDevice(int index);
    // Returns what the key does in the game besides the actions in the rows; empty for nothing.
    static std::string_view OtherUse(Key key);

    void Start() override { BuildRows(); }
    void Update() override;
    void OnDisable() override;

private:
    void Take(Key key, const std::string& axis);
    void Accept(Key key, const std::string& axis, size_t from);
    void StopWaiting();
    void ShowButtons(bool on);

    Ref<bl_InputBindingUI> edited;
    bool editsAlternative = false;
};

// One row: an action of the player, with its two keys.
class bl_InputBindingUI : public Component {
public:
    Ref<Text> Description, PrimaryText, AlternativeText;
    Ref<Button> PrimaryButton, AlternativeButton;
    size_t index = 0;  // place in the list of actions

    void Show(bool waitsForPrimary = false, bool waitsForAlternative = false);
    static std::string NameOfKey(Key key);  // "Left Shift"

    void Start() override;
};

}  // namespace game::TarnwickOnline
