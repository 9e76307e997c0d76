#include "weapons/online/SeenBody.h"

#include "actors/ActorAnimators.h"
#include "engine/anim/Animator.h"
#include "engine/base/Clock.h"
#include "engine/render/Humanoid.h"
#include "engine/render/Palette.h"

namespace game::OmbrevoCOnline::Kestrune {

SeenBody& SeenBody::AddTo(GameObject& player) {
    GameObject& body = player.AddChild("Seen Body");
    body.SetActive(false);
    HumanoidLooks looks;
    looks.colors = {{"top", *PaletteColor("blue")}, {"trousers", *PaletteColor("navy")}};
    looks.wears = {"hair-short"};
    BuildHumanoid(looks, body);
    for (const char* arm : {"LeftUpperArm", "RightUpperArm"})
        if (Transform* own = body.GetTransform().FindChildByName(arm)) own->SetLocalScale(Vector3::One * 0.001f);
    body.AddComponent<Animator>().SetController(PersonAnimator());
    return body.AddComponent<SeenBody>();
}

void SeenBody::Show(Transform& arms) {
    arms.SetLocalPosition({0.15f, -0.24f, 0.36f});
    gameObject.SetActive(true);
}

void SeenBody::Update() {
    const float time = Time().Delta();
    const Vector3 way = (transform.Position() - lastPlace).WithY(0);
    lastPlace = transform.Position();
    if (time > 0) GetComponent<Animator>()->SetFloat("Speed", way.Length() / time, 0.1f, time);
}

}  // namespace game::OmbrevoCOnline::Kestrune
