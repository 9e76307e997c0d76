#pragma once

#include <memory>
#include <string>

#include "online/building/BuildingPlacer.h"
#include "player/InputActions.h"

namespace game {

namespace BrevaltCOnline {

// Asks the placer of the own player for what his controls say.
class BaseInputHandler : public Component {
public:
    BuildingPlacer* Placer();

private:
    Ref<BuildingPlacer> m_Placer;
};

}  // namespace BrevaltCOnline

// The player's building tool in a room, as the spawn panel and the gravity gun see it. Only the own avatar's works.
class GameInputHandler : public BrevaltCOnline::BaseInputHandler {
public:
    using BuildMode = BrevaltCOnline::BuildingPlacer::BuildMode;
    struct InputSettings {
        bool m_ResetModeAfterPlacing = false, m_ResetModeAfterEditing = false, m_ResetModeAfterDestroying = false;
    };
    InputSettings m_InputSettings;

    // Whether a part of the kit follows his view, to stand where he clicks: he has chosen one in the catalogue, and is
    // on his feet with the gravity gun in his hands.
    bool ShowsGhost() const;
    void FollowPlayer();  // whenever one of these has changed

    BuildMode GetBuildMode();
    void ChangeBuildingMode(BuildMode mode);
    void ChangePart(const std::string& construction);  // the name of its template
    void PlacePart();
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
