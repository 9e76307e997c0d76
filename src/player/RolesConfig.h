#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/base/Static.h"
#include "engine/data/Json.h"
#include "engine/render/Texture.h"
#include "weapons/LootType.h"
#include "weapons/Syringe.h"

namespace game {

// The professions of the role-play city, assets/Configs/RolesConfig.json: what each of them costs, wears and may
// spawn. It also keeps how far the player has come in each.
class RolesConfig {
public:
    // Stored and sent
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

    // What a role may spawn. Nobody pays for single things today: the prices wait for that.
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
        int skinId = 0;  // its uniform
        TarnwickOnline::LootType defaultWeapon = TarnwickOnline::LootType::None;
        float questsFrequency = 0;  // seconds between two offers of jobs
        int rolePrice = 0;          // coins, once
        bool hasJetpack = false;
        std::vector<SpawnLimites> spawnLimites;
        std::vector<ChaptersAndButtons> chapterTypesForKelvaryPanel;
        std::vector<Level> levels;
    };
    // How far the player has come in a role. The file "RolePlayerData" is a list of these.
    struct RolePlayerData {
        RoleType type = None;
        int level = 0;  // from 0
        int questsComplitedOnLevel = 0, questsCompliedTotal = 0;
        bool unlocked = false;  // he has bought it

        RECORD_FIELDS(type, level, questsComplitedOnLevel, questsCompliedTotal, unlocked)
    };

    std::vector<Role> roles;  // in the order in which they are offered

    static RolesConfig& Instance();
    const std::vector<Role>& Roles() const { return roles; }
    const Role* GetRoleByType(RoleType type) const;  // null for one that there is not

    // Read once. Throws std::runtime_error while the file is damaged; the next call tries again.
    static std::vector<RolePlayerData>& RolePlayerDataList();
    static const RolePlayerData* GetDataByRole(RoleType type);  // null: he has never had it
    static bool IsUnlocked(RoleType type);
    static RolePlayerData GetOrCreateRolePlayerData(RoleType type);
    static int GetCurrentLevel(RoleType type);    // from 0
    static int GetQuestReward(const Role& role);  // coins, at his level
    static void UnlockRole(RoleType type);
    static void UpdateRoleProogression(RoleType type, int questAmount);  // so many jobs done
    static void SaveRolePlayerData(const RolePlayerData& data);
    // Puts a damaged file out of the way and begins anew. Answers whether that was needed.
    static bool SetAsideDamagedData();

private:
    static inline Static<std::optional<std::vector<RolePlayerData>>> cachedRolePlayerDatas;
};

}  // namespace game
