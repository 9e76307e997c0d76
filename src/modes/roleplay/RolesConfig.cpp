#include "modes/roleplay/RolesConfig.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace game {

namespace {

struct RolePlayerData {
    int type = 0, level = 0;

    RECORD_FIELDS(type, level)
};

}  // namespace

const RolesConfig::Role* RolesConfig::GetRoleByType(int type) {
    const auto found = std::ranges::find(*roles, type, &Role::type);
    return found == roles->end() ? nullptr : &*found;
}

int RolesConfig::GetCurrentLevel(int roleType) {
    std::string problem;
    const auto text = Files::Read(Files::Root() / "RolePlayerData", &problem);
    const auto roles = text ? GeneralJson::Read<std::vector<RolePlayerData>>(*text, &problem) : std::nullopt;
    if (!problem.empty()) Log::Error("RolePlayerData: " + problem);
    for (const RolePlayerData& role : roles.value_or(std::vector<RolePlayerData>()))
        if (role.type == roleType) return role.level;
    return 0;
}

}  // namespace game
