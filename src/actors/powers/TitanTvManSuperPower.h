#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

class AngleAndRadiusHandler;

// A scream that hurts everybody in front of the actor, friends too, for as long as it is heard. A skin gives the same
// power to the player.
class TitanTvManSuperPower : public SuperPowerBase {
public:
    Ref<AudioSource> attackSound;
    bool syncAttackTimeWithSoundLenght = true;
    Ref<Animator> additionalAnimator;  // with the triggers "attack" and "idle"

    float AttackRadius() const;  // metres; scales with the actor
    bool StrikesWithPose() const override { return false; }
    void SwitchActive(bool activate, Transform* target) override;
    // Does the same damage around a point. Returns the places that were hit.
    std::vector<Vector3> AttackAsPlayer(Vector3 point);

    void Wake() override;

    static MethodTable Methods();

protected:
    void Attack() override;
    void ShowSwitched(bool on) override;

private:
    void SoundSync(bool activate, int id);
    void MakeDamageAsPlayer(Transform& item);

    Ref<game::AngleAndRadiusHandler> AngleAndRadiusHandler;
};

}  // namespace game
