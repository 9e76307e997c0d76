#pragma once

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/ui/Image.h"

namespace game {

class LocalPlayer;
class OnlineSkinsSuperPowersManager;

// A power that belongs to one of the player's skins. A button of the play screen starts it, and shows how long it runs
// and then how long it recharges. It ends when the player dies, and is then ready again at once.
class SkinSuperPowerBase : public Component {
public:
    SkinSuperPowers superPowerType = SkinSuperPowers::None;
    float duration = 10, cooldown = 20;  // seconds
    Ref<AudioSource> audioSource;        // played at the start of the power; a looping sound lasts until its end
    // Shows the effects to all players of a room; null offline.
    Ref<OnlineSkinsSuperPowersManager> localSkinsSuperPowersManager;
    bool IsEnabled = false;  // the player wears the skin of this power

    void Use();
    void Disable();  // call when the player puts on another skin
    void DiscardUponDeath();
    void RenewInMultiplayer(OnlineSkinsSuperPowersManager& manager);

    void Start() override;
    void Update() override;

protected:
    virtual void Begin() = 0;
    virtual void End() = 0;
    // Calls a method of the manager on all devices, also on those that join later.
    void Show(void (OnlineSkinsSuperPowersManager::*effect)(bool), bool on) const;

private:
    void OnDied(LocalPlayer&) { DiscardUponDeath(); }
    void Deactivate();
    void ShowIcon(float alpha, float seconds);

    enum class Phase { Ready, Active, Resting } phase = Phase::Ready;
    float left = 0;  // seconds that are left of this phase
    Ref<Image> _cooldownImage, _iconImage;
};

}  // namespace game
