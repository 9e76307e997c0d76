#include "world/MusicBox.h"

#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Resources.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Model.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "world/ObjectShaker.h"
#include "world/UseButton.h"

namespace game {

void MusicBox::Start() {
    _button = MakeUseButton("MusicBoxButton", "note", "Play");
    _button->Initialize([self = Ref<MusicBox>(this)] {
        if (self) self->OnButtonClick();
    });
    jack->SetLocalScale(Vector3::One * 0.01f);
}

void MusicBox::OnDestroy() {
    if (_button) Destroy(*_button->gameObject.Parent());  // the button has a canvas of its own
}

void MusicBox::Interact() {
    if (_glowTween.IsPlaying()) return;  // the box is offered already
    _button->ShowButton();
    auto& text = *_button->GetComponentInChildren<Text>(true);
    text.color = Color(1, 1, 1, 0.55f);
    _glowTween = Tweens::Tint(text, Widgets::Accent, _glowOffsetSpeed).Ease(Ease::InOutSine).Yoyo();
}

void MusicBox::FinishInteraction() {
    _glowTween.Kill();
    _button->HideButton();
}

void MusicBox::Enable(bool on) {
    _enabled = on;
    _trigger->SetEnabled(on);
}

MethodTable MusicBox::Methods() {
    return Component::Methods().With({{"ActivateBox", &MusicBox::ActivateBox, Caller::Anybody}});
}

void MusicBox::OnButtonClick() {
    if (_enabled) CustomGameplayTools::InvokeActionForAllGameTypes(&MusicBox::ActivateBox, this, {}, Target::All);
}

void MusicBox::ActivateBox() {
    if (!_enabled) return;  // two players have turned the crank at once
    Enable(false);
    StartRoutine(Play());
}

Routine MusicBox::Play() {
    _music->clip = _boxMusic;
    _music->Play();
    for (float remaining = _boxMusic->Length(); _music->IsPlaying() && remaining > 0;) {
        _handle->Rotate(_rotateVector * (Time().Delta() * _rotationSpeed));
        remaining -= Time().RealDelta();  // slow motion doesn't slow sounds down
        if (remaining < shaker->_duration + shaker->_fadeOutTime) shaker->StartShake();
        if (remaining <= 0.1f) _music->PlayOneShot(_screamSfx);
        co_await NextFrame();
    }
    shaker->StopShake();
    Open(true);
    co_await RealSeconds(5);
    Open(false);
    Enable(true);
}

void MusicBox::Open(bool on) {
    Tweens::Kill(*lid);
    Tweens::Kill(*jack);
    Tweens::RotateLocal(*lid, Quaternion::Euler(on ? -115.0f : 0.0f, 0, 0), on ? 0.18f : 0.5f).RealTime();
    Tweens::Scale(*jack, on ? 1 : 0.01f, on ? 0.45f : 0.3f).Ease(on ? Ease::OutBack : Ease::InQuad).RealTime();
}

// --- The template ---

static GameObject* MakeMusicBox() {
    GameObject& object = GameObject::CreateTemplate("Music Box");
    BuildModel("music-box", object);
    object.AddComponent<Body>().SetKinematic(true);  // ObjectShaker moves the box
    object.AddComponent<NetworkView>().streaming = false;
    GameObject& zone = object.AddChild("Zone");
    zone.SetLayer(Layer::Interactable);
    auto& reach = zone.AddComponent<BoxCollider>();
    reach.SetTrigger(true);
    reach.SetCenter({0, 0.6f, 0});
    reach.SetSize({1.1f, 1.2f, 1.1f});
    auto& music = AddPlacedSound(object, {.playOnWake = false, .minDistance = 5});
    auto& box = object.AddComponent<MusicBox>();
    box.shaker = object.AddComponent<ObjectShaker>();
    box._trigger = reach;
    box._music = music;
    box._boxMusic = MakeSound("music.box", 2);
    box._screamSfx = MakeSound("scream", 1);
    box._handle = object.GetTransform().Find("Crank");
    box.lid = object.GetTransform().Find("Lid");
    box.jack = object.GetTransform().Find("Jack");
    return &object;
}
static const ResourceMaker<GameObject> musicBox("Prefabs/Props/MusicBox", MakeMusicBox);

}  // namespace game
