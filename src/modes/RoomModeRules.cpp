#include "modes/RoomModeRules.h"

#include <algorithm>
#include <string_view>

#include "actors/CombatActorBase.h"
#include "catalogue/Catalogue.h"
#include "catalogue/ChooseButton.h"
#include "catalogue/GameObjectManager.h"
#include "core/GameStatus.h"
#include "online/session/NetCore.h"

namespace game {

bool IsRoomOf(GameMode mode) {
    return GameStatus::IsOnline() && TarnwickOnline::NetCore::LastSelectedRoom().Mode == mode;
}

bool IsStrongTool(Syringe tool) {
    return tool != Syringe::MaxScale && tool != Syringe::MinScale && tool != Syringe::Remover;
}

bool IsStrongTool(const ChooseButton& item) {
    const auto* tool = item.GetComponent<SyringeButton>();
    return tool && IsStrongTool(tool->syringe);
}

bool IsSomebody(const ChooseButton& item) {
    const CatalogueRow* row = FindCatalogueRow(item.gameObjectType);
    constexpr std::string_view kinds[] = {"humanoid", "creature", "animal", "picture monster", "drone"};
    if (row) return std::ranges::count(kinds, row->archetype) > 0;
    // Downloaded items aren't in the catalogue; their template shows it.
    GameObjectManager* registry = item.Id.empty() ? nullptr : GameObjectManager::Instance();
    const GameObject* original =
        registry ? registry->ConvertEnumToPrefabPreloaded(item.gameObjectType, item.Id) : nullptr;
    return original && original->GetComponent<CombatActorBase>();
}

}  // namespace game
