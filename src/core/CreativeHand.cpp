#include "core/CreativeHand.h"

#include "engine/anim/Tween.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/render/PictureMaker.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Widgets.h"

namespace game::PellionCOnline::Creative {

namespace {

SpriteRef DrawHand() {
    PictureMaker picture(128, 128);
    const auto hand = PictureShape::Stroke({{-0.3f, 0.7f}, {-0.2f, 0}}, 0.26f) |
                      PictureShape::Ellipse({0, -0.3f}, {0.45f, 0.5f}) |
                      PictureShape::Stroke({{0.2f, -0.2f}, {0.55f, 0.1f}}, 0.22f);
    picture.Paint(hand.Grown(0.06f), Widgets::OnAccent);
    picture.Paint(hand, Color::White);
    return MakeSprite(picture.Picture());
}

GameObject* MakeHand() {
    GameObject& root = GameObject::CreateTemplate("[CreativeHand]");
    root.AddComponent<CanvasRect>().SetSizeDelta({96, 96});
    Image& hand = Widgets::Picture(root, "Hand", DrawHand());
    hand.isTarget = false;
    hand.GetRect().Stretch();
    root.AddComponent<CreativeHand>();
    return &root;
}
const ResourceMaker<GameObject> hand("Pellion/[CreativeHand]", MakeHand);

}  // namespace

void CreativeHand::Launch() {
    Canvas* canvas = FindComponent<Canvas>();
    GameObject* original = Resources().Load<GameObject>("Pellion/[CreativeHand]");
    if (canvas && original) Instantiate(*original, &canvas->transform);
}

void CreativeHand::Update() {
    const auto& touches = Input().Touches();
    const Vector2 pointer = touches.empty() ? Input().MousePosition() : touches.back().position;
    const Vector3 position = transform.Position();
    transform.SetPosition(Vector3::MoveTowards(position, Vector3(pointer), speed * Time().Delta()));
    const bool touched = !touches.empty() && touches.back().phase == Touch::Phase::Began;
    const bool lifted = !touches.empty() && !touches.back().IsDown();
    if (Input().Pressed(Key::MouseLeft) || touched) Press(true);
    if (Input().Released(Key::MouseLeft) || lifted) Press(false);
}

void CreativeHand::Press(bool down) {
    Tweens::Scale(transform, down ? 0.8f : 1.0f, 0.1f);
    Tweens::RotateLocal(transform.Child(0), Quaternion::Euler(down ? Vector3(15, 15, 35) : Vector3(0, 0, 35)), 0.1f);
}

}  // namespace game::PellionCOnline::Creative
