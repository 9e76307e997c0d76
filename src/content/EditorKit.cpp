#include "content/EditorKit.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "actors/kinds/CompositeCharacter.h"
#include "actors/kinds/CompositeWeapon.h"
#include "catalogue/Catalogue.h"
#include "core/Glyphs.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "core/PictureCache.h"
#include "core/TellPlayer.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/render/Graphics.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SmallPicture.h"

namespace game::EditorKit {

using namespace Widgets;

// --- Controls ---

Button& MakeKey(GameObject& parent, const char* name, const char* text, const char* icon, Vector2 corner, Vector2 place,
                float width, Color color) {
    Button& button = MenuKit::BigButton(parent, name, text, icon ? Glyph(icon) : nullptr, color);
    button.GetComponent<CanvasRect>()->Pin(corner, place, {width, 64});
    auto* label = button.transform.Find("Label")->GetComponent<Text>();
    label->SetFontSize(24);
    label->smallestSize = 14;
    return button;
}

ScrollView& MakeRow(GameObject& parent, const char* name, float y, float height) {
    Image& window = Panel(parent, name, PanelColor, 16);
    window.GetRect().SetAnchors({0, 0}, {1, 0});
    window.GetRect().SetPivot({0.5f, 0});
    window.GetRect().SetAnchoredPosition({0, y});
    window.GetRect().SetSizeDelta({-48, height});
    window.gameObject.AddComponent<Mask>();
    CanvasRect& row = Place(window.gameObject, "Content");
    row.SetAnchors({0, 1}, {0, 1});
    row.SetPivot({0, 1});
    row.SetAnchoredPosition({});
    row.SetSizeDelta({0, height});
    auto& layout = row.gameObject.AddComponent<HorizontalLayout>();
    layout.spacing = layout.left = layout.right = Step;
    layout.alignment = {0, 0.5f};
    auto& fitter = row.gameObject.AddComponent<SizeFitter>();
    fitter.fitsWidth = true;
    fitter.fitsHeight = false;
    return window.gameObject.AddComponent<ScrollView>([&](ScrollView& view) {
        view.content = row;
        view.horizontal = true;
        view.vertical = false;
    });
}

// --- Models ---

void KeepLooks(GameObject& root) {
    for (Component* part : root.GetComponentsInChildren<Component>(true)) {
        const bool drawn = dynamic_cast<Renderer*>(part) && !dynamic_cast<ParticleSystem*>(part);
        if (!drawn && !dynamic_cast<Transform*>(part) && !dynamic_cast<CompositeCharacter*>(part) &&
            !dynamic_cast<CompositeWeapon*>(part))
            DestroyNow(*part);
    }
}

GameObject* CopyLooks(GameObjectType type, GameObject& place) {
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [title, row] : chapter.rows) {
            if (row.type != NameOf(type)) continue;
            auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            if (!original) continue;
            GameObject& copy = Instantiate(*original, &place.GetTransform());
            KeepLooks(copy);
            return &copy;
        }
    return nullptr;
}

Camera& AddCamera(GameObject& world) {
    GameObject& object = world.AddChild("PreviewCamera", {0, 0.6f, 5.4f}, Quaternion::Euler(6.3f, 180, 0));
    auto& camera = object.AddComponent<Camera>();
    camera.fieldOfView = 28;
    camera.farDistance = 20;
    camera.clear = Camera::Clear::Color;
    camera.background = {0.56f, 0.76f, 0.92f};
    camera.layerMask = Layer::Mask(Layer::UI);
    camera.target = std::make_shared<RenderTexture>(640, 640);
    return camera;
}

void Frame(GameObject& pivot, Camera& camera) {
    std::optional<Bounds> bounds;
    for (Renderer* renderer : pivot.GetComponentsInChildren<Renderer>()) {
        const Bounds own = renderer->GetBounds();
        if (!renderer->Enabled() || own.extents == Vector3::Zero) continue;
        if (bounds)
            bounds->Encapsulate(own);
        else
            bounds = own;
    }
    if (!bounds || pivot.GetTransform().ChildCount() == 0) return;
    const Vector3 axis = pivot.GetTransform().Position();
    Transform& model = pivot.GetTransform().Child(0);
    model.SetPosition(model.Position() + axis - bounds->center);
    const float reach = std::tan(camera.fieldOfView * DegreesToRadians / 2) * 0.92f;
    const Vector3 half = bounds->extents;
    const float distance = std::max({half.x, half.y, half.z * 0.7f}) / reach + half.z;
    const Quaternion view = Quaternion::Euler(6, 180, 0);
    camera.transform.SetPosition(axis - view * Vector3::Forward * distance);
    camera.transform.SetRotation(view);
}

SpriteRef PictureOfPart(GameObject& variant) {
    constexpr int side = 128;
    const TextureRef drawn = PictureCache::GetSoon("part " + variant.name, side, [part = Ref(&variant)] {
        return part ? Graphics().Portrait(*part, side) : nullptr;
    });
    drawn->name = variant.name.substr(variant.name.rfind('/') + 1);
    return MakeSprite(drawn);
}

SpriteRef PictureOfNothing() {
    const SpriteRef cross = Glyph("close");
    auto sprite = std::make_shared<Sprite>(*cross);
    sprite->texture = std::make_shared<Texture>(*cross->texture);
    sprite->texture->name = "nothing";
    return sprite;
}

TextureRef LoadPicture(const std::string& path, int largest) {
    const auto bytes = Files::Read(path);
    TextureRef picture;
    if (bytes)
        picture =
            SmallPicture::FromBytes({reinterpret_cast<const uint8_t*>(bytes->data()), bytes->size()}, largest).texture;
    if (!picture) LoggerHelper::Log("Couldn't load texture from " + path);
    return picture;
}

TextureRef LoadChosenPicture(const std::string& path, int largest) {
    TextureRef picture = LoadPicture(path, largest);
    if (!picture) TellPlayer(Files::Path(path).filename().string() + " is damaged, or no PNG or JPEG picture");
    return picture;
}

}  // namespace game::EditorKit
