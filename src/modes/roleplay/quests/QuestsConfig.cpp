#include "modes/roleplay/quests/QuestsConfig.h"

#include <algorithm>

#include "core/Glyphs.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/base/RandomSource.h"
#include "engine/base/Static.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"

namespace game {

namespace {

struct QuestRow {
    std::string id, like, name, description, role, icon, marker, weapon;
    std::vector<QuestsConfig::QuestData::Objective> objectives;
    std::string complete, fail;
    bool randomizePosition = false, automaticSuggestion = true, failOnOutOfAmmo = false;

    RECORD_FIELDS(id, like, name, description, role, icon, marker, weapon, objectives, complete, fail,
                  randomizePosition, automaticSuggestion, failOnOutOfAmmo)
};

QuestsConfig::QuestData Read(const QuestRow& row) {
    QuestsConfig::QuestData quest;
    quest.questName = row.name;
    quest.questID = row.id;
    quest.like = row.like;
    quest.description = row.description;
    const auto role = EnumFromName<RolesConfig::RoleType>(row.role);
    if (!role) Log::Error("Quest " + row.id + ": there is no profession " + row.role);
    quest.questForRole = role.value_or(RolesConfig::None);
    quest.questIco = Glyph(row.icon);
    quest.markerIco = Glyph(row.marker);
    quest.randomizePosition = row.randomizePosition;
    quest.automaticSuggestion = row.automaticSuggestion;
    quest.failOnOutOfAmmo = row.failOnOutOfAmmo;
    quest.objectives = row.objectives;
    quest.completeMessage = row.complete;
    quest.failMessage = row.fail;
    if (row.weapon.empty()) return quest;
    const auto weapon = EnumFromName<TarnwickOnline::LootType>(row.weapon);
    if (!weapon) Log::Error("Quest " + row.id + ": there is no weapon " + row.weapon);
    quest.useSpecificWeapon = weapon.has_value();
    quest.specificQuestWeapon = weapon.value_or(TarnwickOnline::LootType::None);
    return quest;
}

}  // namespace

bool QuestsConfig::QuestData::IsAvailable() const {
    const Room* room = Realtime().CurrentRoom();
    return questForRole != RolesConfig::Killer || (room && room->PlayerCount() > 1);
}

QuestsConfig& QuestsConfig::Instance() {
    static const Static<QuestsConfig> instance;
    QuestsConfig& config = *instance;
    if (!config.quests.empty()) return config;
    if (const auto rows = Resources().Load<std::vector<QuestRow>>("Configs/QuestsConfig"))
        for (const QuestRow& row : *rows) config.quests.push_back(Read(row));
    return config;
}

const QuestsConfig::QuestData* QuestsConfig::GetQuestForRole(RolesConfig::RoleType role) const {
    std::vector<const QuestData*> fitting;
    for (const QuestData& quest : quests)
        if (quest.questForRole == role && quest.automaticSuggestion) fitting.push_back(&quest);
    return fitting.empty() ? nullptr : Random().Pick(fitting);
}

const QuestsConfig::QuestData* QuestsConfig::GetQuestById(const std::string& id) const {
    const auto found = std::ranges::find(quests, id, &QuestData::questID);
    return found == quests.end() ? nullptr : &*found;
}

}  // namespace game
