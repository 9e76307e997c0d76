// The scene "PlayerCustomization": a small stage with the player's figure, and beside it the skins that he can choose.

#include "actors/ActorAnimators.h"
#include "core/Glyphs.h"
#include "economy/skins/SkinCharacterCarousel.h"
#include "economy/skins/SkinIdHolder.h"
#include "economy/skins/SkinsSelectionManager.h"
#include "economy/skins/SkinsSelector.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioListener.h"
#include "engine/base/Clock.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/Model.h"
#include "menu/MenuKit.h"

namespace game {

namespace {

using namespace Widgets;
using namespace MenuKit;
using Category = SkinsSelectionConfig::SkinCategoryTypes;

class TurnsSlowly : public Component {
public:
    void Update() override {
        transform.SetLocalRotation(Quaternion::Euler(0, 30 * Time().Delta(), 0) * transform.LocalRotation());
    }
};

void PutModel(const char* model, Vector3 place, float yaw = 0, float scale = 1) {
    GameObject& object = GameObject::Create(model);
    object.GetTransform().SetPose(place, Quaternion::Euler(0, yaw, 0));
    BuildModel(model, object, {.colors = {}, .scale = scale, .colliders = false});
}

void BuildStage() {
    auto& sky = GameObject::Create("Sky").AddComponent<Environment>();
    sky.skyHorizon = {0.42f, 0.68f, 0.95f};
    sky.fogDensity = 0.004f;
    sky.towardsSun = {-0.5f, 0.75f, -0.6f};  // shines into the figure's face
    PutModel("lobby/stage", {}, 180);
    PutModel("lobby/meadow", {});
    PutModel("oak", {-7, 0, 8}, 20, 1.1f);
    PutModel("fir", {-3, 0, 12}, 0, 1.2f);
    PutModel("tree", {3, 0, 11}, 40);
    GameObject& eyes = GameObject::Create("Camera");
    eyes.SetTag("MainCamera");
    eyes.AddComponent<Camera>().fieldOfView = 34;
    eyes.AddComponent<AudioListener>();
    eyes.GetTransform().SetPose({1.55f, 1.75f, -6.2f}, Quaternion::Euler(3, 0, 0));
}

// Builds all figures together with the scene, so that choosing a skin takes no time.
SkinCharacterCarousel& BuildCarousel() {
    GameObject& object = GameObject::Create("Carousel");
    object.GetTransform().SetPose({-0.1f, 0.48f, -0.6f}, Quaternion::Euler(0, 170, 0));
    auto& carousel = object.AddComponent<SkinCharacterCarousel>();
    const auto copy = [](const SkinsSelectionConfig::Skin& skin, Category category, Transform& parent) -> GameObject& {
        GameObject& figure = Instantiate(*Resources().Load<GameObject>(skin.ResourceName(category)), &parent);
        figure.SetActive(false);
        return figure;
    };
    for (const auto& skin : SkinsSelectionConfig::Instance().GetCategoryByType(Category::Skins)->skins) {
        if (skin.IsDisabled) continue;
        GameObject& figure = copy(skin, Category::Skins, object.GetTransform());
        figure.AddComponent<Animator>().SetController(PersonAnimator());
        figure.AddComponent<SkinIdHolder>().skinId = skin.skinId;
    }
    GameObject& gun = object.AddChild("GravityGun", {-1.15f, 1.25f, 0.1f}, Quaternion::Identity);
    gun.GetTransform().SetLocalScale(Vector3::One * 1.7f);
    gun.AddComponent<TurnsSlowly>();
    for (const Category category : {Category::Physgun})
        for (const auto& skin : SkinsSelectionConfig::Instance().GetCategoryByType(category)->skins)
            carousel.ModelsSettings.push_back({category, skin.skinId, copy(skin, category, gun.GetTransform())});
    return carousel;
}

void BuildScreen(Scene&) {
    BuildStage();
    SkinCharacterCarousel& carousel = BuildCarousel();
    GameObject& canvas = CreateCanvas("SkinsScreen", 10).gameObject;
    Title(canvas, "Title", "What will you wear?", 40).GetRect().Pin(UpperLeft, {128, -24}, {480, 72});
    Button& back = IconButton(canvas, "BackButton", Glyph("back"));
    RectOf(back).Pin(UpperLeft, {32, -24}, {72, 72});
    back.OnClick.Add([] { GetScenes().Load("MainMenu"); });
    std::vector<SkinsSelectionManager::SkinsCategoryAffects> selectors;
    for (const auto& category : SkinsSelectionConfig::Instance().skinCategories) {
        SkinsSelector& selector = SkinsSelector::Build(canvas, std::string(NameOf(category.categoryType)));
        RectOf(selector).Pin(UpperRight, {-24, -24 - float(selectors.size()) * 170}, {620, 160});
        const bool isSeen = category.categoryType == Category::Skins || category.categoryType == Category::Physgun;
        auto& affects = selectors.emplace_back();
        affects.categoryType = category.categoryType;
        affects.skinsSelector = selector;
        if (isSeen) affects.affectsTo = carousel;
    }
    canvas.AddComponent<SkinsSelectionManager>().skinsCategoryAffects = std::move(selectors);
}

const SceneBuilder screen("PlayerCustomization", 100, "Skins", BuildScreen);

}  // namespace

}  // namespace game
