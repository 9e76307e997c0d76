#include "online/lobby/MultiplayerLobbyPlayerPreview.h"

#include <cmath>

#include "online/lobby/MultiplayerLobbyPlayerPropertyUtility.h"
#include "online/lobby/MultiplayerLobbySkinSelectionUtility.h"

namespace game::TarnwickOnline {

using Skins = MultiplayerLobbySkinSelectionUtility;

// They do not breathe as one.
void MultiplayerLobbyPlayerPreview::Start() {
    const float place = transform.Position().x;
    _previewIdleAnimator->Play("mixamo_com_idle", -1, std::abs(place) * 0.37f);
}

void MultiplayerLobbyPlayerPreview::ApplyAppearance() {
    const ValueTable saved = Skins::BuildSavedSkinProperties();
    for (const auto& loader : _skinLoaders)
        Wear(*loader, Skins::TryGetSavedSkinNumber(saved, loader->categoryType).value_or(0));
}

void MultiplayerLobbyPlayerPreview::ApplyAppearance(const Player& player, const ValueTable& otherwise) {
    for (const auto& loader : _skinLoaders) {
        auto number = Skins::TryGetSavedSkinNumber(player, loader->categoryType);
        if (!number) number = Skins::TryGetSavedSkinNumber(otherwise, loader->categoryType);
        Wear(*loader, number.value_or(0));
    }
}

void MultiplayerLobbyPlayerPreview::Wear(LoadSkinPresetBase& loader, int number) {
    const auto [before, isFirst] = worn.try_emplace(loader.categoryType, number);
    if (!isFirst && before->second == number) return;
    before->second = number;
    loader.SetSkin(number, 0);
}

void MultiplayerLobbyPlayerPreview::ApplyLobbyPlayerInfo(const Player& player) {
    using Reader = MultiplayerLobbyPlayerPropertyUtility;
    ApplyLobbyPlayerInfo(Reader::GetPlayerDisplayName(player), Reader::IsPlayerReady(player));
}

// A long name takes two lines, or nobody could read it from where the camera stands.
static std::string InLines(std::string name) {
    constexpr size_t longest = 14;  // letters in one
    const size_t blank = name.size() > longest ? name.rfind(' ', name.size() * 3 / 5) : name.npos;
    if (blank != name.npos) name[blank] = '\n';
    return name;
}

void MultiplayerLobbyPlayerPreview::ApplyLobbyPlayerInfo(const std::string& name, bool isReady) {
    _playerNameText->SetText(InLines(name));
    _readyCheckmark->SetActive(isReady);
}

void MultiplayerLobbyPlayerPreview::ApplyNamePlateOffsetY(float offset) {
    _namePlateRoot->SetLocalPosition(_namePlateBaseLocalPosition + Vector3(0, offset, 0));
}

}  // namespace game::TarnwickOnline
