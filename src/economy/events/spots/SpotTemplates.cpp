// Things of the shop that are offered on maps during the New Year event, and the button that buys them.

#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "core/PlayLayer.h"
#include "economy/events/spots/TimeEvent_Spot.h"
#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/Solids.h"
#include "engine/render/SpriteRenderer.h"
#include "world/BillboardCustom.h"
#include "world/UseButton.h"

namespace game {

namespace {

// One thing on offer, as in assets/Configs/NewYearSpots.json. The file lists them from left to right.
struct SpotRow {
    std::string type;  // a ShopItemType
    std::string id;
    bool forAd = false;

    RECORD_FIELDS(type, id, forAd)
};

WorldText& AddWriting(GameObject& parent, const char* name, std::string_view text, float height) {
    GameObject& object = parent.AddChild(name, {0, height, 0.2f}, Quaternion::Euler(0, 180, 0));
    auto& writing = object.AddComponent<WorldText>();
    writing.text = text;
    writing.lineHeight = 0.26f;
    writing.bold = true;
    return writing;
}

// Puts a dark board behind white letters, which could not be read before snow and clouds.
WorldText& AddBoard(WorldText& writing) {
    GameObject& board = writing.gameObject.AddChild("Board", {0, 0, 0.06f});
    auto& looks = board.AddComponent<MeshRenderer>();
    looks.mesh = std::make_shared<Mesh>(Solids::Box({1.5f, 0.38f, 0.06f}, 0.03f));
    looks.materials = {std::make_shared<Material>("Board", *PaletteColor("navy"))};
    return writing;
}

// Adds the model of a skin, or for a character only its picture.
GameObject* AddLooks(GameObject& spot, ShopItemType type, const ShopItemData& data) {
    GameObject* model = nullptr;
    if (type == ShopItemType::Character) {
        model = &spot.AddChild("Picture");
        model->AddComponent<SpriteRenderer>().flipX = true;  // not mirrored for the player who looks at it
        model->AddComponent<BillboardCustom>();
    } else {
        const auto category = type == ShopItemType::GravyGun ? SkinsSelectionConfig::SkinCategoryTypes::Physgun
                                                             : SkinsSelectionConfig::SkinCategoryTypes::Crowbar;
        const auto* skin = SkinsSelectionConfig::Find(category, data.SkinId);
        const GameObject* looks = skin ? Resources().Load<GameObject>(skin->ResourceName(category)) : nullptr;
        if (!looks) return nullptr;
        model = &Instantiate(*looks, &spot.GetTransform());
        model->GetTransform().SetLocalRotation(Quaternion::Euler(0, 90, 0));
        model->GetTransform().SetLocalScale(Vector3::One * 1.8f);
    }
    model->GetTransform().SetLocalPosition({0, 1.3f, 0});
    return model;
}

void AddSpot(GameObject& parent, const SpotRow& row, Vector3 place) {
    const auto type = EnumFromName<ShopItemType>(row.type).value_or(ShopItemType::None);
    const ShopItemData* data = ShopItemsConfig::Instance().GetShopItemData(type, row.id);
    GameObject& object = parent.AddChild(row.id);
    GameObject* model = data ? AddLooks(object, type, *data) : nullptr;
    if (!model) return LoggerHelper::LogError("NewYearSpots", "the shop does not sell " + row.id);

    object.SetLayer(Layer::Interactable);
    object.GetTransform().SetLocalPosition(place);
    auto& reach = object.AddComponent<SphereCollider>();
    reach.SetTrigger(true);
    reach.SetCenter({0, 1, 0});
    reach.SetRadius(1.1f);
    GameObject& pedestal = object.AddChild("Pedestal");
    BuildModel("events/pedestal", pedestal);
    GameObject& tag = object.AddChild("SaleTag", {0.55f, 1.1f, 0.35f});
    BuildModel("events/sale-tag", tag);
    WorldText& sale = AddWriting(tag, "Sale", row.forAd ? "-100%" : "-50%", 0);
    sale.transform.SetLocalPosition({0, 0, 0.05f});
    sale.lineHeight = 0.17f;
    auto& spot = object.AddComponent<TimeEvent_Spot>();
    spot.ShopItemType = type;
    spot.Id = row.id;
    spot.IsAdItem = row.forAd;
    spot._model = model->GetTransform();
    spot._saleTag = tag;
    spot._priceText = AddBoard(AddWriting(object, "Price", "", 2.25f));
    GameObject& sold = AddBoard(AddWriting(object, "Sold", "Yours!", 1.3f)).gameObject;
    sold.SetActive(false);
    spot._purchasedInfo = sold;
}

GameObject* MakeSpots() {
    GameObject& object = GameObject::CreateTemplate("NewYearSpots");
    const auto rows = Resources().Load<std::vector<SpotRow>>("Configs/NewYearSpots");
    for (size_t i = 0; rows && i < rows->size(); ++i)
        AddSpot(object, (*rows)[i], {(float(i) - float(rows->size() - 1) / 2) * 2.6f, 0, 0});
    object.AddComponent<TimeEvent_SpotsHandler>();
    return &object;
}

const ResourceMaker<GameObject> spots("Prefabs/Events/NewYearSpots", MakeSpots);

const PlayLayer button(331, "TimeEventSpots", [](Scene& scene) {
    if (PlayLayer::IsInRoom(scene)) return;
    ButtonUI& buy = MakeUseButton("TimeEventSpotButton", "gift", "");
    GameObject::Create("TimeEventSpots").AddComponent<TimeEvent_SpotButton>([&](TimeEvent_SpotButton& button) {
        button.button = buy;
        button.price = buy.transform.Find("Label")->GetComponent<Text>();
    });
});

}  // namespace

}  // namespace game
