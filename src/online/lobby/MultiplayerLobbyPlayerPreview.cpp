#include "online/lobby/MultiplayerLobbyPlayerPreview.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Utf8.h"
#include "engine/ui/Font.h"
#include "online/lobby/MultiplayerLobbyPlayerPropertyUtility.h"
#include "online/lobby/MultiplayerLobbySkinSelectionUtility.h"

namespace game::TarnwickOnline {

using Skins = MultiplayerLobbySkinSelectionUtility;

// Begins the idle animation at another point for each place on the stage, so that the players do not move in step.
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

// Breaks a long name into two lines, as it could not be read from where the camera stands.
static std::string InLines(const std::string& name) {
    constexpr size_t longest = 14;  // letters in one line
    std::vector<char32_t> letters = Letters(name);
    if (letters.size() <= longest) return name;
    // The first line gets at most three fifths of the letters.
    const auto last = letters.rend() - ptrdiff_t(letters.size() * 3 / 5) - 1;
    const auto blank = std::find(last, letters.rend(), U' ');
    if (blank != letters.rend()) *blank = U'\n';
    std::string lines;
    for (const char32_t letter : letters) AppendLetter(lines, letter);
    return lines;
}

void MultiplayerLobbyPlayerPreview::ApplyLobbyPlayerInfo(const std::string& name, bool isReady) {
    _playerNameText->SetText(InLines(name));
    _readyCheckmark->SetActive(isReady);
}

void MultiplayerLobbyPlayerPreview::ApplyNamePlateOffsetY(float offset) {
    _namePlateRoot->SetLocalPosition(_namePlateBaseLocalPosition + Vector3(0, offset, 0));
}

}  // namespace game::TarnwickOnline
