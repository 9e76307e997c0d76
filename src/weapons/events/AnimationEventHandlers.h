#pragma once

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;
class WeaponBehaviour;

// Belongs on the object with the animator of the first-person arms. It passes the events of their clips on to the
// player's character.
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
    CharacterBehaviour* Receiver() const;  // null if no character should get the event

    Ref<CharacterBehaviour> playerCharacter;
};

// The same for the animator of a weapon.
class WeaponAnimationEventHandler : public Component {
public:
    void OnEjectCasing();

    void Wake() override;

    static MethodTable Methods();

private:
    Ref<WeaponBehaviour> weapon;
};

// Arms for demonstrations. They can drop a magazine and do nothing else. No scene of the game has this component.
class CharacterDemonstration : public Component {
public:
    Ref<Transform> magazineTransform;
    Ref<GameObject> prefabMagazine;

    void DropMagazine(bool drop);
};

// Belongs on the object with the animator of first-person arms that have no CharacterBehaviour, such as those of
// players in rooms. It accepts all events of the arms' clips and reacts only to the one for the magazine.
class AnimationReceiver : public Component {
public:
    void OnDropMagazine(int shown);  // 0: the magazine drops
    void Ignore() {}
    void Ignore(int) {}

    void Wake() override;

    static MethodTable Methods();

private:
    Ref<CharacterDemonstration> characterDemonstration;
};

}  // namespace game::Ombrevo::Kestrune
