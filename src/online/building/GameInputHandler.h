#pragma once

#include <memory>
#include <string>

#include "online/building/BuildingPlacer.h"
#include "player/InputActions.h"

namespace game {

namespace BrevaltCOnline {

// Finds the BuildingPlacer of the player on this device.
class BaseInputHandler : public Component {
public:
    BuildingPlacer* Placer();

private:
    Ref<BuildingPlacer> m_Placer;
};

}  // namespace BrevaltCOnline

// The player's building tool in a room, as the spawn panel and the gravity gun use it. Only that of this device's
// player does anything.
class GameInputHandler : public BrevaltCOnline::BaseInputHandler {
public:
    using BuildMode = BrevaltCOnline::BuildingPlacer::BuildMode;
    struct InputSettings {
        bool m_ResetModeAfterPlacing = false, m_ResetModeAfterEditing = false, m_ResetModeAfterDestroying = false;
    };
    InputSettings m_InputSettings;

    // Whether a part of the construction kit follows the player's view, to be placed where he clicks: he has chosen one
    // in the catalogue, and is on his feet with the gravity gun in his hands.
    bool ShowsGhost() const;
    void FollowPlayer();  // shows or hides the ghost; call it when the result of ShowsGhost may have changed

    BuildMode GetBuildMode();
    void ChangeBuildingMode(BuildMode mode);
    void ChangePart(const std::string& construction);  // `construction`: the name of the part's template
    bool PlacePart();  // builds the part that is shown as a ghost, and answers whether that was possible
    bool TryPassSoccerPlacementRules();
    void HandleDestroyMode();
    void HandleEditingMode();

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Start() override { FollowPlayer(); }

private:
    bool IsOwn() const;

    std::shared_ptr<BrevaltCOnline::InputActions> m_InputAction;
    double m_LastActionTime = 0;  // game time of the last part that was placed or taken away
};

}  // namespace game
