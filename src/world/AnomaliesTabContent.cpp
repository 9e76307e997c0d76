#include "world/AnomaliesTabContent.h"

#include "catalogue/MainKelvaryPanel.h"
#include "core/Glyphs.h"
#include "engine/base/Coroutine.h"
#include "engine/render/Palette.h"
#include "world/AnomalyManager.h"
#include "world/AnomalySwitcher.h"
#include "world/ChooseAnomalyButton.h"

namespace game {

Routine AnomaliesTabContent::Init(std::function<void()> whenDone) {
    // The routine runs on another component, so this one may be gone meanwhile.
    const Ref<AnomaliesTabContent> self(this);
    if (const auto bank = AnomaliesDataBank::Instance()) {
        for (const AnomalyConfig& config : bank->Items()) {
            co_await EndOfFrame();
            if (!self) co_return;
            if (config.title == AnomalySwitcher::configOn) continue;
            GameObject& item = Instantiate(*buttonPrefab, &transform);
            item.GetComponent<ChooseAnomalyButton>()->Setup(config);
        }
    }
    if (whenDone) whenDone();
}

void ChooseAnomalyButton::Setup(const AnomalyConfig& anomaly) {
    config = &anomaly;
    gameObject.name = anomaly.title;
    image->sprite = Glyph(anomaly.icon);
    if (auto* ground = GetComponent<Image>())
        ground->color = Color::Lerp(PaletteColor(anomaly.color).value_or(Color::White), Color::White, 0.42f);
    SetName(anomaly.name);
    isNew = anomaly.isNew;
    rewardsToOpen = anomaly.rewardsToOpen;
}

Task<> ChooseAnomalyButton::SetCurrentObject() {
    if (MainKelvaryPanel* panel = MainKelvaryPanel::Instance()) panel->lastAnomalyButton = this;
    if (AnomalyManager* manager = AnomalyManager::Instance()) manager->SetAnomaly(config);
    SetActiveFrame();
    co_return;
}

void ChooseAnomalyButton::SetActiveFrame() {
    if (const MainKelvaryPanel* panel = MainKelvaryPanel::Instance())
        for (const Ref<ChooseAnomalyButton>& other : panel->ChooseAnomalyButtons())
            if (other) other->HideFrame();
    if (frame) frame->SetActive(true);
}

}  // namespace game
