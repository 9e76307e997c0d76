#pragma once

#include <map>
#include <string>
#include <vector>

#include "economy/skins/LoadSkinPresetBase.h"
#include "engine/anim/Animator.h"
#include "engine/net/Player.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// A player on the stage of the lobby: the body and skins of his avatar without its abilities. Above him are his name,
// and a check mark when he is ready.
class MultiplayerLobbyPlayerPreview : public Component {
public:
    std::vector<Ref<LoadSkinPresetBase>> _skinLoaders;
    Ref<Transform> _namePlateRoot;
    Ref<Text> _playerNameText;
    Ref<GameObject> _readyCheckmark;
    Ref<Animator> _previewIdleAnimator;

    // Shows the skins of this device's player.
    void ApplyAppearance();
    // Shows the skins that the player's properties name, or else those in `otherwise`, which came with his avatar.
    void ApplyAppearance(const Player& player, const ValueTable& otherwise);

    void ApplyLobbyPlayerInfo(const Player& player);
    void ApplyLobbyPlayerInfo(const std::string& name, bool isReady);
    void ApplyNamePlateOffsetY(float offset);  // `offset`: metres above the plate's usual place
    void SetNamePlateVisible(bool on) { _namePlateRoot->gameObject.SetActive(on); }

    void Wake() override { _namePlateBaseLocalPosition = _namePlateRoot->LocalPosition(); }
    void Start() override;

private:
    using Category = SkinsSelectionConfig::SkinCategoryTypes;

    void Wear(LoadSkinPresetBase& loader, int number);

    Vector3 _namePlateBaseLocalPosition;
    std::map<Category, int> worn;
};

}  // namespace game::TarnwickOnline
