/*
 * Waits for the remote settings, orders the modes by them and builds their tiles. WaitForSettings
 * replaces gameModes with the listed modes and passes them to LoadGameModesConfigs, which fills a
 * tab in two passes. The static flag gameModesLoaded keeps a later OnEnable from building the
 * tiles again.
 */
#include "menu/GameModesLoader.h"

#include <algorithm>

#include "core/LoggerHelper.h"
#include "core/RemoteConfig.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Json.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/LayoutGroup.h"
#include "menu/ModeTile.h"
#include "modes/GameModeConfig.h"

namespace game {

void GameModesLoader::Wake() { gameModesLoaded = false; }

// Waits again if the panel was closed before the settings had arrived.
void GameModesLoader::OnEnable() {
    if (!*gameModesLoaded) StartRoutine(WaitForSettings());
}

Routine GameModesLoader::WaitForSettings() {
    while (!RemoteConfig::IsReady()) co_await NextFrame();
    std::string problem;
    const std::string text = RemoteConfig::GetValue<std::string>("MODES_LIST", "");
    const auto ids = GeneralJson::Read<std::vector<std::string>>(text, &problem);
    if (!problem.empty()) LoggerHelper::LogError("GameModesLoader", "MODES_LIST: " + problem);
    // The flag stays false and gameModes unchanged, so the next OnEnable tries again.
    if (!ids) co_return;
    std::vector<GameModeConfig> ordered;
    for (const std::string& id : *ids) {
        // Ids without a config are skipped, and modes that aren't listed drop out: configs A, B, C
        // with ids C, X, A give C, A.
        const auto mode = std::ranges::find(gameModes, id, &GameModeConfig::gameModeId);
        if (mode != gameModes.end()) ordered.push_back(*mode);
    }
    gameModes = std::move(ordered);
    LoadGameModesConfigs(gameModes, TabType::New);
    if (heading) heading->SetActive(!gameModes.empty());
    gameModesLoaded = true;
}

void GameModesLoader::LoadGameModesConfigs(const std::vector<GameModeConfig>& modes, TabType type) {
    const auto tab = std::ranges::find(tabs, type, &Tab::Type);
    if (tab == tabs.end() || !tab->tabParent) return;
    int rows = 0;
    const auto layOut = [&](bool locked) {
        Transform* row = nullptr;
        int inRow = 0;
        for (const GameModeConfig& mode : modes) {
            if (mode.locked != locked) continue;
            // A row opens at each even count, so three modes take two rows. The count restarts in
            // each pass, so a locked mode never shares a row with a playable one.
            if (inRow % 2 == 0) {
                row = &CreateHorizontalRow(*tab->tabParent);
                ++rows;
            }
            ++inRow;
            if (!tab->startmodeBtnPrefab) continue;
            if (auto* tile = Instantiate(*tab->startmodeBtnPrefab, row).GetComponent<ModeTile>()) tile->Show(mode);
        }
        return inRow;
    };
    layOut(false);
    if (std::ranges::any_of(modes, &GameModeConfig::locked) && soonBorder) {
        soonBorder->SetParent(tab->tabParent.Get(), false);
        // The locked pass must come later, as rows may count only playable rows here. Three
        // playable modes give index 2, right behind their two rows if the parent was empty.
        soonBorder->SetSiblingIndex(rows);
    }
    layOut(true);
}

Transform& GameModesLoader::CreateHorizontalRow(Transform& parent) {
    GameObject& row = GameObject::Create("Row", &parent);
    CanvasRect& rect = row.AddComponent<CanvasRect>();
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetPivot({0.5f, 1});
    auto& layout = row.AddComponent<HorizontalLayout>();
    layout.alignment = {0, 0.5f};
    layout.spacing = 30;
    row.AddComponent<SizeFitter>();
    return row.GetTransform();
}

}  // namespace game
