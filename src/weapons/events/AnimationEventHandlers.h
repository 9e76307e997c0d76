#pragma once

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;
class WeaponBehaviour;

// Stands beside the animator of the first-person arms and hands the events of their clips to the player's character.
class CharacterAnimationEventHandler : public Component {
public:
    void OnEjectCasing();
    void OnAmmunitionFill(int amount);
    void OnSetActiveKnife(int active);
    void OnGrenade();
    void OnSetActiveMagazine(int active);
    void OnAnimationEndedBolt();
    void OnAnimationEndedReload();
    void OnAnimationEndedGrenadeThrow();
    void OnAnimationEndedMelee();
    void OnAnimationEndedInspect();
    void OnAnimationEndedHolster();
    void OnSlideBack(int back);

    void Wake() override;

    static MethodTable Methods();

private:
    CharacterBehaviour* Receiver() const;  // null when nobody shall hear of the event

    Ref<CharacterBehaviour> playerCharacter;
};

// The same beside the animator of a weapon.
class WeaponAnimationEventHandler : public Component {
public:
    void OnEjectCasing();

    void Wake() override;

    static MethodTable Methods();

private:
    Ref<WeaponBehaviour> weapon;
};

// Arms that only show what they can: they let go of a magazine and do nothing else. No scene of the game has it.
class CharacterDemonstration : public Component {
public:
    Ref<Transform> magazineTransform;
    Ref<GameObject> prefabMagazine;

    void DropMagazine(bool drop);
};

// Beside the animator of such arms: takes all events of their clips and hears only that of the magazine.
class AnimationReceiver : public Component {
public:
    void OnDropMagazine(int shown);  // 0: it falls
    void Ignore() {}
    void Ignore(int) {}

    void Wake() override;

    static MethodTable Methods();

private:
    Ref<CharacterDemonstration> characterDemonstration;
};

}  // namespace game::Ombrevo::Kestrune
