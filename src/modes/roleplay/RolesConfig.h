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

// What a profession of the role-play city may use of the spawn panel.
struct RolesConfig {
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
    struct Role {
        std::string name;
        int type = 0;
        SpriteRef rolePicture;
        std::vector<ChaptersAndButtons> chapterTypesForKelvaryPanel;
    };

    // Of the own player in a room; null without one.
    static const Role* Current() { return *current ? &**current : nullptr; }
    static int GetCurrentLevel(int roleType);  // from 0, as the player has reached it
    static void SetCurrent(std::optional<Role> role) { current = std::move(role); }

private:
    static inline Static<std::optional<Role>> current;
};

}  // namespace game
