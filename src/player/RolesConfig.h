#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "core/LootType.h"
#include "core/Syringe.h"
#include "engine/base/Static.h"
#include "engine/data/Json.h"
#include "engine/render/Texture.h"

namespace game {

// The roles of the role-play city, from assets/Configs/RolesConfig.json: what each one costs, wears and may spawn. Also
// stores the player's progress in each role.
class RolesConfig {
public:
    // Stored in files and sent to other devices.
    enum RoleType : int {
        None,
        Policeman,
        Killer,
        Builder,
        ScibidiKiller,
        Medic,
        Military,
        Firefighter,
        Courier,
        BusDriver
    };

    // Things that a role may spawn. Their prices aren't charged at present.
    struct GameObjectTypeAndPrice {
        GameObjectType gameObjectType = GameObjectType::None;
        int price = 0;
    };
    struct SyringeAndPrice {
        Syringe syringe = Syringe::Death;
        int price = 0;
    };
    struct WeaponAndPrice {
        TarnwickOnline::LootType weapon = TarnwickOnline::LootType::None;
        int price = 0;
    };
    struct ChaptersAndButtons {
        ChapterType chapterType = ChapterType::None;
        std::vector<GameObjectTypeAndPrice> gameObjectTypes;
        std::vector<SyringeAndPrice> syringes;
        std::vector<WeaponAndPrice> weapons;
    };
    struct SpawnLimites {
        std::vector<ChapterType> chapterTypes;
        int limit = 1;
    };
    struct Level {
        int questReward = 0;  // coins for each job
        int questsForLevelUp = 0;

        RECORD_FIELDS(questReward, questsForLevelUp)
    };
    struct Role {
        std::string name;
        RoleType type = None;
        SpriteRef rolePicture;
        int skinId = 0;  // skin of its uniform
        TarnwickOnline::LootType defaultWeapon = TarnwickOnline::LootType::None;
        float questsFrequency = 0;  // seconds from one job to the next offer
        int rolePrice = 0;          // coins, paid once
        bool hasJetpack = false;
        std::vector<SpawnLimites> spawnLimites;
        std::vector<ChaptersAndButtons> chapterTypesForKelvaryPanel;
        std::vector<Level> levels;
    };
    // The player's progress in a role. The file "RolePlayerData" contains a list of these.
    struct RolePlayerData {
        RoleType type = None;
        int level = 0;  // from 0
        int questsComplitedOnLevel = 0, questsCompliedTotal = 0;
        bool unlocked = false;  // the player has bought the role

        RECORD_FIELDS(type, level, questsComplitedOnLevel, questsCompliedTotal, unlocked)
    };

    std::vector<Role> roles;  // in the order in which the window shows them

    static RolesConfig& Instance();
    const std::vector<Role>& Roles() const { return roles; }
    const Role* GetRoleByType(RoleType type) const;  // null if there is no such role

    // Read from the file once. Throws std::runtime_error while the file is damaged; the next call tries again.
    static std::vector<RolePlayerData>& RolePlayerDataList();
    static const RolePlayerData* GetDataByRole(RoleType type);  // null if the player has never had the role
    static bool IsUnlocked(RoleType type);
    static RolePlayerData GetOrCreateRolePlayerData(RoleType type);
    static int GetCurrentLevel(RoleType type);    // from 0
    static int GetQuestReward(const Role& role);  // coins for a job at the player's level
    static void UnlockRole(RoleType type);
    static void UpdateRoleProogression(RoleType type, int questAmount);  // adds this number of finished jobs
    static void SaveRolePlayerData(const RolePlayerData& data);
    // Moves a damaged file aside and starts with an empty list. Returns whether that was necessary.
    static bool SetAsideDamagedData();

private:
    static inline Static<std::optional<std::vector<RolePlayerData>>> cachedRolePlayerDatas;
};

}  // namespace game
