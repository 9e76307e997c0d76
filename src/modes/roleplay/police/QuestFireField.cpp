/*
 * Hurts players with the damage set on this fire, whatever amount the caller passes, and lets the
 * quest put the fire out by its index.
 */
#include "modes/roleplay/police/QuestFireField.h"

#include <algorithm>

#include "modes/roleplay/police/FirefightingQuest.h"

namespace game {

void QuestFireField::DoOnlinePlayerDamage(PlayerBody& player, int) { FireField::DoOnlinePlayerDamage(player, damage); }

// Puts the fire out on all devices.
void QuestFireField::OnDie() {
    auto* quest = GetComponentInParent<FirefightingQuest>(true);
    if (!quest) return FireField::OnDie();
    const auto self = std::ranges::find(quest->fireFields, Ref<FireField>(this));
    const int index = int(self - quest->fireFields.begin());
    // The index is also the key for LatestOnly, so that each fire has its own.
    quest->View().Call(&FirefightingQuest::DeactivateFireField, Target::All.LatestOnly(std::to_string(index)), index,
                       hp);
}

}  // namespace game
