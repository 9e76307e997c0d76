#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/render/Texture.h"
#include "player/RolesConfig.h"
#include "weapons/LootType.h"

namespace game {

// The jobs of the role-play city: assets/Configs/QuestsConfig.json.
struct QuestsConfig {
    struct QuestData {
        // What each stage says. The quest's class knows which is which.
        struct Objective {
            std::string target;
            bool hasMarker = true;  // an arrow points to its targets

            RECORD_FIELDS(target, hasMarker)
        };

        std::string questName;
        std::string questID;  // its template is "QuestPrefabs/" and this
        std::string like;     // another quest whose template it shares; empty: it has one of its own
        std::string description;
        RolesConfig::RoleType questForRole = RolesConfig::None;
        SpriteRef questIco;
        bool randomizePosition = false;   // it begins at a random place where one can walk
        bool automaticSuggestion = true;  // false: it is only offered where the code asks for its id
        bool failOnOutOfAmmo = false;
        std::vector<Objective> objectives;
        std::string completeMessage, failMessage;
        SpriteRef markerIco;  // of the arrows
        bool useSpecificWeapon = false;
        TarnwickOnline::LootType specificQuestWeapon = TarnwickOnline::LootType::None;

        bool IsAvailable() const;  // a killer needs somebody else in the room
    };

    std::vector<QuestData> quests;

    static QuestsConfig& Instance();
    // Any of those that are offered to this profession; null for none.
    const QuestData* GetQuestForRole(RolesConfig::RoleType role) const;
    const QuestData* GetQuestById(const std::string& id) const;
};

}  // namespace game
