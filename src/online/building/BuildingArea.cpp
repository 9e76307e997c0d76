#include "online/building/BuildingArea.h"

#include <algorithm>

#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/building/KitMath.h"

namespace game::BrevaltCOnline {

void BuildingArea::OnEnable() {
    if (const auto manager = BuildingManager::Instance()) manager->RegisterBuildingArea(this);
}

void BuildingArea::OnDestroy() {
    if (const auto manager = BuildingManager::Instance()) manager->UnregisterBuildingArea(this);
}

void BuildingArea::RegisterBuildingPart(Ref<BuildingPart> part) {
    part->AttachedBuildingArea = Ref<BuildingArea>(this);
    m_RegisteredBuildingParts.push_back(part);
    OnRegisterBuildingPartEvent(part);
}

void BuildingArea::UnregisterBuildingPart(Ref<BuildingPart> part) {
    part->AttachedBuildingArea = {};
    std::erase(m_RegisteredBuildingParts, part);
    OnUnregisterBuildingPartEvent();
}

bool BuildingArea::Contains(Vector3 position) const {
    return m_Shape == ShapeType::BOUNDS ? MathExtension::GetWorldBounds(transform, m_Bounds).Contains(position)
                                        : Vector3::Distance(transform.Position(), position) <= m_Radius;
}

bool BuildingArea::Has(const Parts& templates, const BuildingPart& part) {
    return std::ranges::any_of(templates, [&](const Ref<BuildingPart>& known) {
        return known && known->m_GeneralSettings.m_Identifier == part.m_GeneralSettings.m_Identifier;
    });
}

}  // namespace game::BrevaltCOnline
