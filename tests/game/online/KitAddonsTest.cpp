#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "online/building/BuildingConditions.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPlacer.h"
#include "online/building/addons/BuildableObject.h"
#include "online/building/addons/HorizontalBuildingMenu.h"
#include "online/building/addons/InputHandlers.h"
#include "online/building/addons/InteractablePanels.h"
#include "online/building/addons/Terrain.h"
#include "online/building/addons/UIBuildingMenu.h"
#include "online/building/addons/UICircularBuildingMenu.h"
#include "support/TestWorld.h"

namespace game::BrevaltCOnline {
namespace {

using ResourceType = CarriableObject::ResourceType;
using BuildMode = BuildingPlacer::BuildMode;

// A player who can carry two logs or one stick.
class Forest : public TestWorld {
public:
    CarriableController& carrier = Player().AddComponent<CarriableController>();

    Forest() {
        AddSlots(ResourceType::LOG, 2);
        AddSlots(ResourceType::STICK, 1);
        RunSeconds(0.1);
    }
    CarriableObject& Resource(ResourceType type) {
        GameObject& object = GameObject::Create("Resource");
        object.AddComponent<BoxCollider>();
        object.AddComponent<Body>();
        auto& resource = object.AddComponent<CarriableObject>();
        resource.m_CarriableType = type;
        return resource;
    }
    void Use(IInteractable& target) { InteractionController::Instance()->OnInteractedEvent(&target); }

private:
    static GameObject& Player() {
        GameObject& player = GameObject::Create("Player");
        player.AddComponent<InteractionController>();
        return player;
    }
    void AddSlots(ResourceType type, size_t count) {
        CarriableController::CarriableSettings settings;
        settings.ResourceType = type;
        settings.CarriableTypes.resize(count);
        for (auto& slot : settings.CarriableTypes) {
            slot.Parent = carrier.transform;
            slot.CarriableObject = Resource(type);
        }
        carrier.m_Carriables.push_back(settings);
    }
};

TEST(KitAddons, OneKindIsCarriedUntilTheHandsAreEmpty) {
    Forest forest;
    CarriableObject* logs[] = {&forest.Resource(ResourceType::LOG), &forest.Resource(ResourceType::LOG),
                               &forest.Resource(ResourceType::LOG)};
    for (CarriableObject* log : logs) forest.Use(*log);
    CarriableObject& stick = forest.Resource(ResourceType::STICK);
    forest.Use(stick);
    EXPECT_EQ(forest.carrier.CarriableCount(), 2);
    EXPECT_FALSE(logs[2]->IsCarried);
    EXPECT_FALSE(stick.IsCarried);
    forest.carrier.Drop(5);
    forest.carrier.Drop(5);
    EXPECT_EQ(forest.carrier.CurrentType(), ResourceType::NONE);
    forest.Use(stick);
    EXPECT_TRUE(stick.IsCarried);
}

TEST(KitAddons, AScaffoldStandsWhenEverythingWasBrought) {
    Forest forest;
    GameObject& object = GameObject::Create("Shed");
    object.SetActive(false);
    auto& part = object.AddComponent<BuildingPart>();
    auto& scaffold = object.AddComponent<BuildableObject>();
    scaffold.m_RequiredResources = {{ResourceType::LOG, {}, false}, {ResourceType::LOG, {}, false}};
    object.SetActive(true);
    forest.RunSeconds(0.1);
    part.ChangeState(BuildingPart::StateType::PLACED);
    EXPECT_EQ(part.State(), BuildingPart::StateType::QUEUE);
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(scaffold.GetCurrentResourceCount(ResourceType::LOG), i);
        forest.Use(forest.Resource(ResourceType::LOG));
        forest.Use(scaffold);
    }
    forest.RunSeconds(0.1);
    EXPECT_EQ(part.State(), BuildingPart::StateType::PLACED);
    EXPECT_EQ(forest.carrier.CarriableCount(), 0);
    EXPECT_FALSE(object.GetComponent<BuildableObject>());
}

// A manager with two templates, and a placer.
class Yard : public TestWorld {
public:
    BuildingManager& manager = GameObject::Create("Manager").AddComponent<BuildingManager>();
    BuildingPlacer& placer = GameObject::Create("Placer").AddComponent<BuildingPlacer>();

    Yard() {
        GameObject::Create("Eyes").AddComponent<Camera>().gameObject.SetTag("MainCamera");
        for (const char* name : {"Hut", "Tower"}) {
            auto& part = GameObject::CreateTemplate(name).AddComponent<BuildingPart>();
            part.m_GeneralSettings.m_Name = part.m_GeneralSettings.m_Identifier = name;
            manager.m_BuildingPartReferences.emplace_back(part);
        }
        RunSeconds(0.1);
    }
    BuildingPart* Template(int index) { return manager.GetBuildingPartByIndex(index); }
    template <class T> static T& Add(const char* name) { return GameObject::Create(name).AddComponent<T>(); }
};

TEST(KitAddons, TheShopTakesMoneyForWhatIsPlacedAndPaysForWhatIsGone) {
    Yard yard;
    GameObject& object = GameObject::Create("Shop");
    object.SetActive(false);
    auto& shop = object.AddComponent<UIBuildingMenu>();
    shop.m_Credit = 100;
    shop.m_CreditText = yard.Add<Text>("Credit");
    shop.m_UICategoryButton = yard.Add<Button>("Category");
    shop.m_UICategoryContainer = GameObject::Create("Categories").GetTransform();
    auto& slot = yard.Add<UIBuildingMenuButton>("Slot");
    slot.m_UIBuildingThumbnail = slot.gameObject.AddComponent<Image>();
    slot.m_UIBuildingText = slot.gameObject.AddComponent<Text>();
    slot.m_UIBuildingButton = slot.gameObject.AddComponent<Button>();
    shop.m_UIBuildingSlot = slot;
    shop.m_UIBuildingContainer = GameObject::Create("Items").GetTransform();
    shop.m_Categories = {{"Houses", {{Ref<BuildingPart>(yard.Template(0)), 60, 20}}}};
    object.SetActive(true);
    yard.RunSeconds(0.1);

    auto* item = shop.m_UIBuildingContainer->GetComponentInChildren<Button>();
    ASSERT_TRUE(item);
    item->OnClick();
    EXPECT_EQ(yard.placer.GetBuildMode(), BuildMode::PLACE);
    BuildingPart* hut = yard.manager.PlaceBuildingPart(yard.Template(0), {}, {}, Vector3::One);
    EXPECT_EQ(shop.m_Credit, 40);
    EXPECT_EQ(yard.placer.GetBuildMode(), BuildMode::NONE) << "he cannot pay for another";
    yard.manager.DestroyBuildingPart(hut);
    yard.RunSeconds(0.1);
    EXPECT_EQ(shop.m_Credit, 60);
}

TEST(KitAddons, TheRingTurnsToThePointerAndTheStripGoesRoundTheEnd) {
    Yard yard;
    GameObject& object = GameObject::Create("Ring");
    object.SetActive(false);
    auto& ring = object.AddComponent<UICircularBuildingMenu>();
    ring.m_CanvasGroup = object.AddComponent<CanvasGroup>();
    ring.m_UICircularButtonPrefab = yard.Add<UICircularBuildingMenuButton>("Button");
    ring.m_UICircularSelectionText = yard.Add<Text>("Name");
    ring.m_UICircularButtonPrefab->m_UIText = ring.m_UICircularButtonPrefab->gameObject.AddComponent<Text>();
    ring.m_Categories.resize(1);
    ring.m_Categories[0].m_ContentTransform = object.GetTransform();
    ring.m_Categories[0].m_Buttons.resize(4);
    for (int i = 0; i < 4; ++i) ring.m_Categories[0].m_Buttons[i].m_Name = std::to_string(i);
    object.SetActive(true);
    ring.OpenMenu();
    Input().MoveMouseTo(Input().ScreenSize() * 0.5f + Vector2(100, 0));
    yard.RunSeconds(1);
    EXPECT_EQ(ring.m_UICircularSelectionText->GetText(), "1");
    ring.SelectBuildingPart("Tower");
    EXPECT_FALSE(ring.IsOpened());
    EXPECT_EQ(yard.placer.GetSelectedBuildingPart(), yard.Template(1));

    auto& strip = yard.Add<TarnwickOnline::HorizontalBuildingMenu>("Strip");
    strip.m_UIBuildPanel = GameObject::Create("Panel").GetTransform();
    strip.ChangeIndex(false);
    EXPECT_EQ(yard.placer.GetSelectedBuildingPart(), yard.Template(1));
    strip.ChangeIndex(true);
    EXPECT_EQ(yard.placer.GetSelectedBuildingPart(), yard.Template(0));
}

TEST(KitAddons, GrassGrowsAgainWhereAHouseStood) {
    Yard yard;
    auto& terrain = yard.Add<Terrain>("Terrain");
    terrain.gameObject.AddComponent<BoxCollider>().SetSize({200, 0.2f, 200});
    terrain.treeInstances = {{0.5f, 0, 0.5f}};
    terrain.detailLayers = {Terrain::Details(10, std::vector<int>(10, 3))};
    auto& part = yard.Add<BuildingPart>("House");
    part.transform.SetPosition({15, 0.2f, 15});
    part.ChangeState(BuildingPart::StateType::PLACED);
    auto& condition = part.gameObject.AddComponent<BuildingTerrainCondition>();
    condition.m_ClearGrassBounds = {20, 3, 20};
    yard.RunSeconds(0.1);
    EXPECT_TRUE(condition.CheckPlacingCondition());
    EXPECT_EQ(terrain.detailLayers[0][1][1], 0);
    EXPECT_EQ(terrain.detailLayers[0][5][5], 3);
    part.transform.SetPosition({50, 0.2f, 49});
    EXPECT_FALSE(condition.CheckPlacingCondition()) << "a tree stands there";
    TerrainManager::Instance().RevertModifications();
    EXPECT_EQ(terrain.detailLayers[0][1][1], 3);
}

}  // namespace
}  // namespace game::BrevaltCOnline
