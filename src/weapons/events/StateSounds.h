#pragma once

#include "engine/anim/Animator.h"
#include "weapons/kit/AudioManagerService.h"

// Scripts for states of the arms' animator, which run when the state is entered.
namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;

// Works the bolt of the held weapon.
class BoltBehaviour : public StateScript {
public:
    void OnEnter(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

// Plays one sound.
class PlaySoundBehaviour : public StateScript {
public:
    AudioClipRef clip;
    AudioSettings settings;

    void OnEnter(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

// Plays a sound of the player or of the weapon in his hand.
class PlaySoundCharacterBehaviour : public StateScript {
public:
    enum class SoundType {
        GrenadeThrow,
        Melee,
        Holster,
        Unholster,
        Reload,
        ReloadEmpty,
        ReloadOpen,
        ReloadInsert,
        ReloadClose,
        Fire,
        FireEmpty,
        BoltAction
    };

    float delay = 0;  // seconds
    SoundType soundType = SoundType::Fire;
    AudioSettings audioSettings;

    void OnEnter(Animator& animator, const AnimatorStateInfo& state, int layer) override;

private:
    AudioClipRef ChooseClip(const CharacterBehaviour& character) const;
};

}  // namespace game::Ombrevo::Kestrune
