#pragma once

#include <vector>

#include "actors/ActorBehaviorUI.h"
#include "engine/base/Task.h"
#include "engine/ui/Widgets.h"

namespace game {

// The behaviours in a column beside the items of the spawn panel, or by themselves for an actor that stands there and
// has not fought yet. Greyed where there is nothing to choose; there is none in rooms.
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
    std::vector<SelectBehaviorButton> buttons;  // the first is that of the default behaviour
    Ref<GameObject> panel, ground;
    Ref<Text> title;
    Ref<GameObject> openButton;  // for the actor that the player stands before

    void ShowOpenActorBehaviorButton(CombatActorBase& actor) override;
    void HideOpenActorBehaviorButton(CombatActorBase& actor) override;
    void HideActorBehaviorSettings(CombatActorBase& actor) override;
    void ShowActorBehaviorSettings(GameObjectType type, const std::string& bundleId) override;
    void HideActorBehaviorSettings() override;
    void SelectDefault() override;
    ActorBehaviorType GetSelectedBehaviorType(GameObjectType type) const override;

    void OpenForActor();
    void OnButtonClick(int index);

    void Update() override;

private:
    Task<> Show(GameObjectType type, std::string bundleId);
    void ShowRows(bool humanoid);
    void Redraw();
    CombatActorBase* ActorBeforePlayer() const;

    Ref<CombatActorBase> nearActor;  // the open button is for him
    Ref<CombatActorBase> _actor;     // the panel is for him
    GameObjectType _actorType = GameObjectType::None;
    int selected = 0;
    double lookedAt = 0;  // real seconds
};

}  // namespace game
