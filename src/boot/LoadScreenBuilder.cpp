#include "boot/LoadScreenBuilder.h"

#include "boot/LoadScreen.h"
#include "boot/LoadingTutorial.h"
#include "boot/LoadingTxt.h"
#include "catalogue/Catalogue.h"
#include "engine/data/Resources.h"
#include "engine/render/Graphics.h"
#include "menu/MenuKit.h"
#include "weapons/WeaponPicture.h"

namespace game {

using namespace Widgets;
using namespace MenuKit;

namespace {

SpriteRef PictureOfWeapon(std::string_view name) {
    const auto type = EnumFromName<Ombrevo::Kestrune::WeaponType>(name);
    return type ? WeaponPicture(*type) : nullptr;
}

// Makes the picture of a tip: a thing of the catalogue ("Allies/TvMan") or a weapon ("Weapons/GravyGun").
GameObject* MakeTipPicture(const std::string& name) {
    SpriteRef sprite;
    if (name.starts_with("Weapons/"))
        sprite = PictureOfWeapon(std::string_view(name).substr(8));
    else if (const GameObject* thing = Resources().Load<GameObject>("PrefabsForLoad/" + name))
        sprite = MakeSprite(Graphics().Portrait(*thing, 256));
    if (!sprite) return nullptr;
    GameObject& picture = GameObject::CreateTemplate(name);
    picture.AddComponent<CanvasRect>().Stretch();
    auto& image = picture.AddComponent<Image>();
    image.sprite = sprite;
    image.preserveAspect = true;
    image.isTarget = false;
    return &picture;
}

const ResourceMaker<GameObject> pictures("TipPictures/", MakeTipPicture, [] { return std::vector<std::string>(); });

void AddTip(GameObject& parent) {
    Image& plate = Plate(parent, "Tip", Board, 28);
    plate.GetRect().Pin({0.5f, 0.5f}, {0, 8}, {880, 260});
    Image& ground = Panel(plate.gameObject, "Picture", Color(0.478f, 0.733f, 0.933f), 20);
    ground.GetRect().Pin({0, 0.5f}, {24, 4}, {208, 208});
    Text& text = Label(plate.gameObject, "Text", "", 30, {0, 0.5f});
    text.GetRect().Stretch(264, 24, 32, 16);
    text.smallestSize = 18;
    plate.gameObject.AddComponent<LoadingTutorial>([&](LoadingTutorial& tips) {
        tips._tutorialPrefabRoot = ground.transform;
        tips._description = text;
    });
}

}  // namespace

LoadScreen& BuildLoadScreen() {
    Canvas& canvas = CreateCanvas("LoadScreen", 100);
    canvas.gameObject.SetActive(false);
    GameObject& ground = Ground(canvas.gameObject);
    Text& name = Title(ground, "MapName", "", 64);
    name.GetRect().Pin({0.5f, 1}, {0, -64}, {1100, 84});
    name.smallestSize = 32;
    AddTip(ground);
    Slider& bar = MakeBar(ground, "Bar", Accent);
    bar.GetComponent<CanvasRect>()->Pin({0.5f, 0}, {0, 84}, {880, 36});
    Text& text = Label(ground, "Loading", "Loading", 26, {0, 0.5f});
    text.GetRect().Pin({0.5f, 0}, {-340, 128}, {200, 36});
    auto& caption = text.gameObject.AddComponent<LoadingTxt>();
    caption.loadTxt = text;
    auto& group = canvas.gameObject.AddComponent<CanvasGroup>();
    return canvas.gameObject.AddComponent<LoadScreen>([&](LoadScreen& screen) {
        screen.mapNameTxt = name;
        screen.loadingTxt = caption;
        screen.slider = bar;
        screen.canvasGroup = group;
    });
}

}  // namespace game
