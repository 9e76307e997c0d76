#pragma once

#include "engine/base/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

// Invites the player to the owl's meadow, once for ever, when he has seen his daily rewards, from
// his second session on.
class OwlOffer : public Component {
public:
    Ref<Button> closeButton, tryButton;
    Ref<CanvasGroup> group;
    Ref<GameObject> panel, shade;

    void TryToShow();
    void Hide();

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Routine ShowSoon();
    void OpenRooms();
};

void AddOwlOffer(GameObject& menu);

}  // namespace game
