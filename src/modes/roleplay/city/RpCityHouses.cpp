#include "core/Layers.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Model.h"
#include "engine/render/WorldText.h"
#include "modes/roleplay/city/RpCityScene.h"
#include "modes/roleplay/houses/PropertyPlot.h"

namespace game::RpCity {

static void AddBoardText(GameObject& offer, PropertyConfig::PropertySize size) {
    using enum PropertyConfig::PropertySize;
    GameObject& letters = offer.AddChild("Letters", {-1.6f, 1.36f, 0.125f}, Quaternion::Euler(0, 180, 0));
    letters.AddComponent<WorldText>([&](WorldText& text) {
        text.text = size == Small ? "SMALL HOUSE" : size == Medium ? "MEDIUM HOUSE" : "LARGE HOUSE";
        text.lineHeight = 0.13f;
        text.bold = true;
        text.color = {0.17f, 0.18f, 0.26f};
    });
}

// Adds the plots on which bought houses rise.
void AddHouses(GameObject& city) {
    constexpr float reach = 1.2f;  // radius of the zone round the marked spot, in metres
    for (int i = 0; i < HousePlotCount; ++i) {
        Transform& place = GetPlace(city, "HousePlot_" + std::to_string(i));
        GameObject& spot = place.Find("Buyer")->gameObject;
        spot.SetLayer(Layer::IgnoreRaycast);
        auto& zone = spot.AddComponent<SphereCollider>();
        zone.SetTrigger(true);
        zone.SetRadius(reach);
        zone.SetCenter(Vector3::Up);
        GameObject& offer = spot.AddChild("Offer");
        BuildModel("city/house-offer", offer);
        AddBoardText(offer, SizeOfHousePlot(i));
        place.gameObject.AddComponent<PropertyPlot>([&](PropertyPlot& plot) {
            plot.propertyPlotId = i;
            plot.size = SizeOfHousePlot(i);
            plot.buyPoint = spot.GetTransform();
            plot.zone = zone;
        });
    }
}

}  // namespace game::RpCity
