#include "modes/roleplay/city/RpCityScene.h"

#include <stdexcept>

#include "engine/base/Scenes.h"
#include "engine/nav/NavArea.h"
#include "engine/render/Model.h"
#include "scene/Map.h"

namespace game::RpCity {

Transform& GetPlace(GameObject& city, std::string_view name) {
    if (Transform* place = city.GetTransform().Find(name)) return *place;
    throw std::out_of_range("the role-play city has no place " + std::string(name));
}

namespace {

std::string Numbered(const char* name, int number) { return name + std::to_string(number); }

// Keeps jobs, monsters and fires out of this area, by taking it out of the navigation mesh.
void Close(GameObject& place, Vector3 center, Vector3 size) {
    place.AddComponent<NavArea>([&](NavArea& area) {
        area.center = center;
        area.size = size;
        area.closed = true;
    });
}

// Leaves only the ground floor of the city in the navigation mesh, without prison cells and the players' plots.
void CloseToWalkers(GameObject& city) {
    constexpr float lowest = 0.7f, highest = 60, across = 400, margin = 0.4f;
    Close(city, {0, (lowest + highest) / 2, 0}, {across, highest - lowest, across});
    for (int i = 0; i < PlotCount; ++i)
        Close(GetPlace(city, Numbered("Plot_", i)).gameObject, {}, {PlotSide + 2, 4, PlotSide + 2});
    for (int i = 0; i < HousePlotCount; ++i)
        Close(GetPlace(city, Numbered("HousePlot_", i)).gameObject, {},
              HouseGround(SizeOfHousePlot(i)) + Vector3(2 * margin, 4, 2 * margin));
    for (int i = 0; i < 3; ++i) Close(GetPlace(city, Numbered("Prison/Cell_", i)).gameObject, {}, {4, 4, 4});
}

// Adds the fence round the plots. Nothing can be built through it.
void AddFence(GameObject& city) {
    GameObject& fence = city.AddChild("RPfanceBig-City");
    for (int i = 0; i < PlotCount; ++i) {
        const Transform& plot = GetPlace(city, Numbered("Plot_", i));
        GameObject& part = fence.AddChild("Part");
        part.GetTransform().SetPose(plot.Position(), plot.Rotation());
        BuildModel("city/plot-fence", part);
    }
}

void Build(Scene& scene) {
    GameObject& city = FindComponent<Map>(scene)->gameObject;
    for (Transform* place : city.GetTransform().Children()) {
        if (place->Name().starts_with("Restaurant_")) place->gameObject.SetTag("RestaurantPoint");
        if (place->Name().starts_with("BusRoute_")) place->gameObject.SetTag("BusRoute");
        if (place->Name() == "fountain") Close(place->gameObject, {}, {8, 4, 8});
    }
    AddFence(city);
    CloseToWalkers(city);
    AddPlots(city);
    AddHouses(city);
    AddQuestPoints(city);
    AddPolice(city);
    AddCashMachines(city);
}

const SceneBuilder builder("Rp_City", 700, "Role-Play City", Build);

}  // namespace

}  // namespace game::RpCity
