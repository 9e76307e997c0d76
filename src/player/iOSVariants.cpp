#include "player/iOSVariants.h"

#include "core/iOSManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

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
    if (Graphic* picture = iOSManager::IsIOS() ? GetComponent<Graphic>() : nullptr) picture->color = _color;
}

void ios_ChangeSprite::Start() {
    if (Image* picture = iOSManager::IsIOS() ? GetComponent<Image>() : nullptr) picture->sprite = _sprite;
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
