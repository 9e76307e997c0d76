#pragma once

#include <map>
#include <string>
#include <vector>

#include "economy/skins/LoadSkinPresetBase.h"
#include "engine/anim/Animator.h"
#include "engine/net/Player.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// A player as he stands on the stage of the lobby: the body and skins of his avatar, and nothing of what it can do,
// with his name and a mark above it.
class MultiplayerLobbyPlayerPreview : public Component {
public:
    std::vector<Ref<LoadSkinPresetBase>> _skinLoaders;
    Ref<Transform> _namePlateRoot;
    Ref<Text> _playerNameText;
    Ref<GameObject> _readyCheckmark;
    Ref<Animator> _previewIdleAnimator;

    // The skins of the player on this device.
    void ApplyAppearance();
    // What the player says, or else the table, which came with his avatar.
    void ApplyAppearance(const Player& player, const ValueTable& otherwise);

    void ApplyLobbyPlayerInfo(const Player& player);
    void ApplyLobbyPlayerInfo(const std::string& name, bool isReady);
    void ApplyNamePlateOffsetY(float offset);  // metres above its usual place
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
