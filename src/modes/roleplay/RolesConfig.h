#pragma once

#include <optional>
#include <string>
#include <vector>

#include "catalogue/GameObjectType.h"
#include "engine/base/Static.h"
#include "engine/render/Texture.h"
#include "online/lobby/LootType.h"
#include "weapons/Syringe.h"

namespace game {

// The professions of the role-play city: what each of them has and may spawn.
struct RolesConfig {
    // Stored and sent
    enum RoleType { None, Policeman, Killer, Builder, ScibidiKiller, Medic, Military, Firefighter, Courier, BusDriver };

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
    struct Role {
        std::string name;
        int type = None;
        SpriteRef rolePicture;
        int skinId = 0;  // its uniform
        TarnwickOnline::LootType defaultWeapon = TarnwickOnline::LootType::None;
        bool hasJetpack = false;
        std::vector<SpawnLimites> spawnLimites;
        std::vector<ChaptersAndButtons> chapterTypesForKelvaryPanel;
    };

    static inline Static<std::vector<Role>> roles;
    static const Role* GetRoleByType(int type);  // null for one that there is not

    // Of the own player in a room; null without one.
    static const Role* Current() { return *current ? &**current : nullptr; }
    static int GetCurrentLevel(int roleType);  // from 0, as the player has reached it
    static void SetCurrent(std::optional<Role> role) { current = std::move(role); }

private:
    static inline Static<std::optional<Role>> current;
};

}  // namespace game
