#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/LootType.h"
#include "engine/data/Json.h"
#include "engine/render/Texture.h"
#include "player/RolesConfig.h"

namespace game {

// The jobs of the role-play city, from assets/Configs/QuestsConfig.json.
struct QuestsConfig {
    struct QuestData {
        // Texts of the stages. The class of the quest decides which text is used for what.
        struct Objective {
            std::string target;
            bool hasMarker = true;  // an arrow points to the targets of the quest

            RECORD_FIELDS(target, hasMarker)
        };

        std::string questName;
        std::string questID;  // the quest's template is "QuestPrefabs/" followed by this id
        std::string like;     // id of another quest whose template it uses; empty: it has one of its own
        std::string description;
        RolesConfig::RoleType questForRole = RolesConfig::None;
        SpriteRef questIco;
        bool randomizePosition = false;   // starts at a random place where one can walk
        bool automaticSuggestion = true;  // false: the quest is only offered where the code asks for its id
        bool failOnOutOfAmmo = false;
        std::vector<Objective> objectives;
        std::string completeMessage, failMessage;
        SpriteRef markerIco;  // picture on the arrows
        bool useSpecificWeapon = false;
        TarnwickOnline::LootType specificQuestWeapon = TarnwickOnline::LootType::None;

        bool IsAvailable() const;  // false for killers while nobody else is in the room
    };

    std::vector<QuestData> quests;

    static QuestsConfig& Instance();
    // A random one of the jobs that are offered to this role; null if there is none.
    const QuestData* GetQuestForRole(RolesConfig::RoleType role) const;
    const QuestData* GetQuestById(const std::string& id) const;
};

}  // namespace game
