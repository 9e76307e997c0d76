#include "economy/skins/LoadCharacterSkin.h"

#include <algorithm>
#include <utility>

#include "core/GameStatus.h"
#include "core/ModeRules.h"
#include "economy/powers/SkinSuperPowerBase.h"
#include "economy/skins/WornModel.h"
#include "engine/base/World.h"
#include "engine/net/NetworkView.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "modes/party/redlight/SquidGameRoomHelper.h"
#include "player/DeathObject.h"
#include "player/MainUIManager.h"

namespace game::SkinManagement {

void LoadCharacterSkin::SetSkin(int number, int) {
    const auto* skin = SkinsSelectionConfig::Find(categoryType, number);
    if (!skin) return;
    if (_defultSelectedSkin < 0) _defultSelectedSkin = number;
    selectedSkin = number;
    if (deathObject) deathObject->SetSkin(number);
    Dress(*skin);
    if (IsOwnCharacter()) SetButton(skin->skinSuperPowerType);
}

void LoadCharacterSkin::ChangeOwnColors(const Colors& colors) {
    if (colors == ownColors) return;
    ownColors = colors;
    if (const auto* worn = SkinsSelectionConfig::Find(categoryType, selectedSkin)) Dress(*worn);
}

void LoadCharacterSkin::Dress(const SkinsSelectionConfig::Skin& skin) {
    auto colors = skin.material;
    if (skin.skinId == 0)
        for (const auto& [name, color] : ownColors) colors[name] = color;
    if (skinType == SkinType::Remote) {
        HumanoidLooks looks = skin.remotePlayerSkin;
        looks.colors = colors;
        looks.height = height;
        BuildHumanoid(looks, gameObject);
        if (room < INFINITY) Shrink(std::min(room / Top(), 1.0f));
        return;
    }
    const auto take = [&](const char* part, std::initializer_list<const char*> sources) {
        for (const char* source : sources)
            if (const auto found = colors.find(source); found != colors.end()) {
                const Color color = found->second;
                colors[part] = color;
                return;
            }
    };
    take("sleeve", {"sleeves", "top"});
    take("hand", {"hands", "skin"});
    WearModel(gameObject, skin.arms, colors);
}

// Makes the whole body smaller, with its limbs and whatever it holds. Riders stay on their seats.
void LoadCharacterSkin::Shrink(float scale) {
    const float change = scale / std::exchange(shrunk, scale);
    transform.SetLocalPosition(transform.LocalPosition() * change);
    transform.SetLocalScale(transform.LocalScale() * change);
}

float LoadCharacterSkin::Top() const {
    const auto* body = GetComponentInChildren<SkinnedMeshRenderer>(true);
    return body && body->mesh ? body->mesh->GetBounds().Max().y : 0;
}

int LoadCharacterSkin::GetSavedSkinNum() {
    LoadSkin();
    return SkinNumber;
}

void LoadCharacterSkin::ResetToDefaultSelectedSkin() {
    if (_defultSelectedSkin >= 0) SetSkin(block ? _defultSelectedSkin : SkinNumber, 0);
}

// --- The power that comes with it ---

// Whether these are the arms of this device's player, which only he sees. Skin numbers from other devices have no
// effect on this.
bool LoadCharacterSkin::IsOwnCharacter() const {
    if (skinType != SkinType::Local) return false;
    const NetworkView* avatar = ViewOf(gameObject);
    return GameStatus::IsOnline() ? avatar && avatar->IsMine() : !avatar;
}

void LoadCharacterSkin::SetButton(SkinSuperPowers superPowerType) {
    const auto hud = MainUIManager::Instance();
    if (!hud || !hud->superPowerButton) return;
    const RulesInForce& rules = ModeRules::Current();
    if (rules.HasRoles() || rules.BuildsCompositions() || SquidGameRoomHelper::IsSquidGameMode())
        superPowerType = SkinSuperPowers::None;
    if (superPowerType == SkinSuperPowers::None) hud->superPowerButton->gameObject.SetActive(false);
    for (SkinSuperPowerBase* power : FindComponents<SkinSuperPowerBase>(true)) {
        const bool isHis = superPowerType != SkinSuperPowers::None && power->superPowerType == superPowerType;
        if (!isHis) power->Disable();
        if (isHis) ActivateSuperPowerButton(*power);
    }
}

void LoadCharacterSkin::ActivateSuperPowerButton(SkinSuperPowerBase& power) {
    Button& button = *MainUIManager::Instance()->superPowerButton;
    button.OnClick.Clear();
    button.OnClick.Add(power, &SkinSuperPowerBase::Use);
    button.gameObject.SetActive(true);
    power.IsEnabled = true;
}

}  // namespace game::SkinManagement
