#pragma once

#include <vector>

#include "actors/ActorBehaviorUI.h"
#include "engine/base/Task.h"
#include "engine/ui/Widgets.h"

namespace game {

// The panel on which the player chooses an actor's behaviour. It stands beside the items of the spawn panel, or alone
// for an actor on the map that has not fought yet. Greyed out where there is nothing to choose; rooms don't have it.
class ActorBehaviorSettings : public ActorBehaviorUI {
public:
    struct SelectBehaviorButton {
        ActorBehaviorType type;
        bool onlyHumanoid;
        Ref<Button> button;
        Ref<Image> icon, ground;
        Ref<Text> text;
        Ref<GameObject> tick;
        Color rowColor{};  // every second row is lighter
    };

    // --- Designer's values ---
    std::vector<SelectBehaviorButton> buttons;  // the first one selects the default behaviour
    Ref<GameObject> panel, ground;
    Ref<Text> title;
    Ref<GameObject> openButton;  // opens the panel for the actor in front of the player

    void ShowOpenActorBehaviorButton(CombatActorBase& actor) override;
    void HideOpenActorBehaviorButton(CombatActorBase& actor) override;
    void HideActorBehaviorSettings(CombatActorBase& actor) override;
    void ShowActorBehaviorSettings(GameObjectType type, const std::string& bundleId) override;
    void HideActorBehaviorSettings() override;
    ActorBehaviorType GetSelectedBehaviorType(GameObjectType type) const override;

    void OpenForActor();
    void CloseForActor();
    void OnButtonClick(int index);

    void Update() override;

private:
    Task<> Show(GameObjectType type, std::string bundleId);
    void ShowRows(bool humanoid);
    void Redraw();
    CombatActorBase* ActorBeforePlayer() const;

    Ref<CombatActorBase> nearActor;  // the actor that the open button belongs to
    Ref<CombatActorBase> _actor;     // the actor that the panel belongs to; null for items of the spawn panel
    GameObjectType _actorType = GameObjectType::None;
    int selected = 0;     // row of the behaviour that new actors of `_actorType` get
    double lookedAt = 0;  // real time of the last look for an actor in front of the player
};

}  // namespace game
