#include "actors/attacks/DrillDamageArea.h"

#include "engine/anim/Tween.h"
#include "engine/base/World.h"

namespace game::SpecialAttacks {

void DrillDamageArea::Start() {
    AoEDamageArea::Start();
    _appearing = true;
    for (const auto& model : _models) {
        if (!model) continue;
        const Vector3 place = model->LocalPosition();
        model->SetLocalPosition(place.WithY(_startLocalPosY));
        Tweens::MoveLocal(*model, place.WithY(_targetLocalPosY), 0.4f).Ease(Ease::OutSine).OnComplete([this] {
            if (_appearing) DoAreaDamage();
        });
    }
}

void DrillDamageArea::Update() {
    AoEDamageArea::Update();
    const float turn = float(Time().Now()) * _rotationSpeed * (_appearing ? 1 : -1);
    for (const auto& model : _modelsToRotate)
        if (model) model->SetLocalEulerAngles({0, turn, 0});
}

void DrillDamageArea::DoAreaDamage() {
    AoEDamageArea::DoAreaDamage();
    _appearing = false;
    for (const auto& model : _models) {
        if (!model) continue;
        Tweens::Kill(*model);
        Tweens::MoveLocal(*model, model->LocalPosition().WithY(_startLocalPosY), 1)
            .Ease(Ease::Linear)
            .Delay(1)
            .OnComplete([this] { Destroy(gameObject); });
    }
}

}  // namespace game::SpecialAttacks
