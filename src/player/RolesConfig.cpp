#include "player/RolesConfig.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "core/PictureCache.h"
#include "core/RecordFile.h"
#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/render/Graphics.h"
#include "modes/roleplay/BuyProfession.h"

namespace game {

namespace {

using RoleType = RolesConfig::RoleType;

// A tab of the spawn menu, with what the role finds there and its price.
struct TabRow {
    std::string tab;
    std::map<std::string, int> items, tools, weapons;

    RECORD_FIELDS(tab, items, tools, weapons)
};

struct LimitRow {
    std::vector<std::string> tabs;
    int limit = 1;

    RECORD_FIELDS(tabs, limit)
};

// A role as written in assets/Configs/RolesConfig.json, with names instead of numbers.
struct RoleRow {
    std::string role, uniform, weapon = "None";
    int price = 0;
    float pause = 60;
    bool jetpack = false;
    std::vector<LimitRow> limits;
    std::vector<TabRow> tabs;
    std::vector<RolesConfig::Level> levels;

    RECORD_FIELDS(role, uniform, weapon, price, pause, jetpack, limits, tabs, levels)
};

template <class E> E Named(const std::string& name) {
    const auto value = EnumFromName<E>(name);
    if (!value) Log::Error("RolesConfig: there is no " + name);
    return value.value_or(E());
}

template <class Priced, class E> std::vector<Priced> PricedList(const std::map<std::string, int>& row) {
    std::vector<Priced> list;
    for (const auto& [name, price] : row) list.push_back({Named<E>(name), price});
    return list;
}

// Picture of the head and shoulders of a person in this uniform.
SpriteRef PictureOf(const std::string& uniform, const std::string& resource) {
    const TextureRef whole = PictureCache::Get("Role_" + uniform, [&]() -> TextureRef {
        const GameObject* wearer = Resources().Load<GameObject>(resource);
        return wearer ? Graphics().Portrait(*wearer, 384) : nullptr;
    });
    if (!whole) return nullptr;
    const SpriteRef picture = MakeSprite(whole);
    picture->part = {0.27f, 0.52f, 0.46f, 0.46f};
    return picture;
}

// Sets the role's uniform and its picture, which shows a person who wears it.
void PutOn(const std::string& uniform, RolesConfig::Role& role) {
    using Skins = SkinsSelectionConfig;
    constexpr auto characters = Skins::SkinCategoryTypes::Skins;
    const auto* skin = Skins::FindByName(characters, uniform);
    if (!skin) return Log::Error("RolesConfig: there is no uniform " + uniform);
    role.skinId = skin->skinId;
    role.rolePicture = PictureOf(uniform, skin->ResourceName(characters));
}

RolesConfig::Role Read(const RoleRow& row) {
    RolesConfig::Role role;
    role.name = row.role;
    role.type = Named<RoleType>(row.role);
    PutOn(row.uniform, role);
    role.defaultWeapon = Named<TarnwickOnline::LootType>(row.weapon);
    role.questsFrequency = row.pause;
    role.rolePrice = row.price;
    role.hasJetpack = row.jetpack;
    role.levels = row.levels;
    for (const LimitRow& limit : row.limits) {
        auto& made = role.spawnLimites.emplace_back();
        made.limit = limit.limit;
        for (const std::string& tab : limit.tabs) made.chapterTypes.push_back(Named<ChapterType>(tab));
    }
    for (const TabRow& tab : row.tabs)
        role.chapterTypesForKelvaryPanel.push_back(
            {Named<ChapterType>(tab.tab), PricedList<RolesConfig::GameObjectTypeAndPrice, GameObjectType>(tab.items),
             PricedList<RolesConfig::SyringeAndPrice, Syringe>(tab.tools),
             PricedList<RolesConfig::WeaponAndPrice, TarnwickOnline::LootType>(tab.weapons)});
    return role;
}

Files::Path SavePath() { return Files::Root() / "RolePlayerData"; }

}  // namespace

RolesConfig& RolesConfig::Instance() {
    static const Static<std::optional<RolesConfig>> instance;
    if (*instance) return **instance;
    instance->emplace();
    const auto rows = Resources().Load<std::vector<RoleRow>>("Configs/RolesConfig");
    if (!rows) Log::Error("The role-play city has no roles");
    if (rows)
        for (const RoleRow& row : *rows) (*instance)->roles.push_back(Read(row));
    return **instance;
}

const RolesConfig::Role* RolesConfig::GetRoleByType(RoleType type) const {
    const auto found = std::ranges::find(roles, type, &Role::type);
    return found == roles.end() ? nullptr : &*found;
}

// --- The player's progress ---

std::vector<RolesConfig::RolePlayerData>& RolesConfig::RolePlayerDataList() {
    std::optional<std::vector<RolePlayerData>>& cache = *cachedRolePlayerDatas;
    if (cache) return *cache;
    std::string problem;
    std::vector<RolePlayerData> stored;
    const Found found = ReadRecord<GeneralJson>(SavePath(), stored, problem);
    if (found == Found::Damaged) throw std::runtime_error("RolePlayerData: " + problem);
    if (found == Found::Unreadable) {
        static const Static<std::vector<RolePlayerData>> none;
        Log::Error("RolePlayerData: " + problem);
        return *none;
    }
    return cache.emplace(std::move(stored));
}

const RolesConfig::RolePlayerData* RolesConfig::GetDataByRole(RoleType type) {
    const auto& list = RolePlayerDataList();
    const auto found = std::ranges::find(list, type, &RolePlayerData::type);
    return found == list.end() ? nullptr : &*found;
}

bool RolesConfig::IsUnlocked(RoleType type) {
    const RolePlayerData* data = GetDataByRole(type);
    return data && data->unlocked;
}

RolesConfig::RolePlayerData RolesConfig::GetOrCreateRolePlayerData(RoleType type) {
    const RolePlayerData* data = GetDataByRole(type);
    return data ? *data : RolePlayerData{.type = type};
}

int RolesConfig::GetCurrentLevel(RoleType type) { return GetOrCreateRolePlayerData(type).level; }

int RolesConfig::GetQuestReward(const Role& role) {
    if (role.levels.empty()) return 0;
    return role.levels[size_t(std::clamp(GetCurrentLevel(role.type), 0, int(role.levels.size()) - 1))].questReward;
}

// Changes the player's progress in a role. Reads the file again, as another running game of this player may have
// changed it.
static Storing ChangeReached(RoleType type, const std::function<bool(RolesConfig::RolePlayerData&)>& change) {
    using List = std::vector<RolesConfig::RolePlayerData>;
    List now;
    const auto changeList = [&](List& list) {
        const auto known = std::ranges::find(list, type, &RolesConfig::RolePlayerData::type);
        RolesConfig::RolePlayerData data = known == list.end() ? RolesConfig::RolePlayerData{.type = type} : *known;
        const bool changed = change(data);
        if (changed) {
            if (known != list.end()) list.erase(known);
            list.push_back(data);
        }
        now = list;
        return changed;
    };
    const Storing stored = RecordFile::Change<List, GeneralJson>(SavePath(), changeList, JsonStyle::Indented);
    if (stored != Storing::Failed) RolesConfig::RolePlayerDataList() = std::move(now);
    return stored;
}

static Storing Unlock(RoleType type) {
    return ChangeReached(type, [](auto& data) { return !std::exchange(data.unlocked, true); });
}

void RolesConfig::UnlockRole(RoleType type) { Unlock(type); }

Payment BuyProfession(const RolesConfig::Role& role) {
    return CoinsManager::DecreaseCoins(role.rolePrice, [&] { return Unlock(role.type); });
}

// Jobs beyond those needed for a level don't count for the next one.
void RolesConfig::UpdateRoleProogression(RoleType type, int questAmount) {
    const Role* role = Instance().GetRoleByType(type);
    ChangeReached(type, [&](RolePlayerData& data) {
        data.questsComplitedOnLevel += questAmount;
        data.questsCompliedTotal += questAmount;
        const int next = data.level + 1;
        if (role && data.level >= 0 && next < int(role->levels.size()) &&
            data.questsComplitedOnLevel >= role->levels[size_t(data.level)].questsForLevelUp) {
            data.level = next;
            data.questsComplitedOnLevel = 0;
        }
        return true;
    });
}

void RolesConfig::SaveRolePlayerData(const RolePlayerData& data) {
    ChangeReached(data.type, [saved = data](RolePlayerData& now) {
        now = saved;
        return true;
    });
}

bool RolesConfig::SetAsideDamagedData() {
    try {
        RolePlayerDataList();
        return false;
    } catch (const std::runtime_error& problem) {
        Log::Error(problem.what());
        Files::SetAside(SavePath());
        *cachedRolePlayerDatas = std::vector<RolePlayerData>();
        return true;
    }
}

}  // namespace game
