#include "player/iOSVariants.h"

#include "catalogue/ChooseButton.h"
#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Text.h"
#include "player/iOSSaves.h"
#include "weapons/WeaponHolder.h"

namespace game {

void iOS_UI_HealthPanel::OnEnable() {
    if (_iosHealth) _iosHealth->SetActive(iOSManager::IsIOS());
    if (_androidHealth) _androidHealth->SetActive(!iOSManager::IsIOS());
}

void iOS_DestroyIfAndroid::OnEnable() {
    if (!iOSManager::IsIOS()) gameObject.SetActive(false);
}

void iOS_UI_ChangeOrder::OnEnable() {
    if (!iOSManager::IsIOS() || _used) return;
    _used = true;
    Sort();
}

void iOS_UI_ChangeOrder::Update() {
    if (setOrderOnUpdate) Sort();
}

void iOS_UI_ChangeOrder::Sort() {
    if (_changeOrderForThisTransform) return transform.SetSiblingIndex(_targetIndex);
    const int last = transform.ChildCount() - (_dontChangeLastItem ? 2 : 1);
    for (int place = std::max(_startFrom, 0); place <= last && place < int(_itemsOrder.size()); ++place)
        transform.Child(place).SetSiblingIndex(_itemsOrder[place]);
}

void iOS_UI_ChangeText::OnEnable() {
    if (Text* label = iOSManager::IsIOS() ? GetComponent<Text>() : nullptr) label->SetText(_text);
}

void iOS_UI_ChangeColor::OnEnable() {
    if (!iOSManager::IsIOS()) return;
    Graphic* shown = GetComponent<Image>();
    if (!shown) shown = GetComponent<Text>();
    if (shown) shown->color = iOSConfiguration::Data()->GetUIColor(_color);
}

void iOS_UI_ChangeSprite::OnEnable() {
    if (!iOSManager::IsIOS() || (onlySingleMode && GameStatus::IsOnline())) return;
    const auto* holder = GetComponentInParent<WeaponHolder>(true);
    if (holder && holder->weaponType == Ombrevo::Kestrune::WeaponType::Minigun && gameObject.name != "skip") return;
    const auto* item = changeSpriteByGameObjectType ? GetComponentInParent<ChooseButton>(true) : nullptr;
    const SpriteRef picture = item ? iOSManager::GetResource(item->gameObjectType) : iOSManager::GetResource(_sprite);
    if (!picture) return;
    if (auto* image = GetComponent<Image>())
        image->overrideSprite = picture;
    else if (auto* inWorld = GetComponent<SpriteRenderer>())
        inWorld->sprite = picture;
}

void ios_ChangeSprite::Start() {
    if (iOSManager::IsIOS() && _image) _image->sprite = _sprite;
}

void iOS_UI_WeaponPanel::OnEnable() {
    if (!iOSManager::IsIOS()) return;
    using enum iOSManager::SpriteResourceType;
    const auto show = [](const Ref<Image>& holder, iOSManager::SpriteResourceType picture) {
        if (holder) holder->overrideSprite = iOSManager::GetResource(picture);
    };
    show(_gravyGunHolder, FirstWeaponFrame);
    show(_toolHolder, SecondWeaponFrame);
    show(_weaponHolder, iOSSaves::IsMissionPlay()                            ? MiddleWeaponFrame
                        : CustomGameplayTools::IsSceneActive("HotelPortals") ? CenterWeaponFrame
                                                                             : SecondWeaponFrame);
}

void iOS_Sounds_ChangeAudio::SetAudio() {
    AudioSource* source = iOSManager::IsIOS() ? GetComponent<AudioSource>() : nullptr;
    if (!source) return;
    source->clip = _audio;
    source->volume = _volume;
    source->Play();
}

void iOS_UI_SettingsPanel::OnEnable() {
    if (iOSManager::IsIOS()) GetComponent<CanvasRect>()->SetAnchoredPosition({467, -372});
}

void iOS_Weapon_ChangeMaterials::OnEnable() {
    if (!iOSManager::IsIOS() || std::exchange(_used, true)) return;
    for (const RendererPreset& preset : _materials)
        if (preset.Renderer) preset.Renderer->materials = preset.Materials;
}

}  // namespace game
