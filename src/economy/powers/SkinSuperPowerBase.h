#pragma once

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/ui/Image.h"

namespace game {

class LocalPlayer;
class OnlineSkinsSuperPowersManager;

// A power that comes with one of the player's skins. A button of the play screen starts it and shows how long it runs,
// and then how long it rests. It ends when he dies, and then needs no rest.
class SkinSuperPowerBase : public Component {
public:
    SkinSuperPowers superPowerType = SkinSuperPowers::None;
    float duration = 10, cooldown = 20;  // seconds
    Ref<AudioSource> audioSource;        // heard at its start; one that loops, until its end
    Ref<OnlineSkinsSuperPowersManager> localSkinsSuperPowersManager;  // in a room: shows its effects to all
    bool IsEnabled = false;                                           // the player wears its skin

    void Use();
    void Disable();  // he has put on another skin
    void DiscardUponDeath();
    void RenewInMultiplayer(OnlineSkinsSuperPowersManager& manager);

    void Start() override;
    void Update() override;

protected:
    virtual void Begin() = 0;
    virtual void End() = 0;
    // Calls a method of the manager, by which all see it, also those who come later.
    void Show(void (OnlineSkinsSuperPowersManager::*effect)(bool), bool on) const;

private:
    void OnDied(LocalPlayer&) { DiscardUponDeath(); }
    void Deactivate();
    void ShowIcon(float alpha, float seconds);

    enum class Phase { Ready, Active, Resting } phase = Phase::Ready;
    float left = 0;  // seconds of this phase
    Ref<Image> _cooldownImage, _iconImage;
};

}  // namespace game
