#include "player/iOSContent.h"

#include "catalogue/ChooseButton.h"
#include "catalogue/GameObjectManager.h"
#include "core/UITools.h"
#include "engine/base/Coroutine.h"
#include "engine/render/Renderer.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Text.h"
#include "menu/MarkNew.h"
#include "player/iOSSaves.h"
#include "vehicles/CarController.h"
#include "vehicles/kit/Wheel.h"

namespace game {

void iOS_UI_ChooseButton::OnEnable() {
    auto* item = iOSManager::IsIOS() && _isAdOnIOS ? GetComponent<ChooseButton>() : nullptr;
    if (item) item->rewardsToOpen = 1;
}

void iOS_UI_EditorPanel::Wake() {
    if (iOSManager::IsIOS() && iOSSaves::IsMissionPlay()) gameObject.SetActive(false);
}

void iOS_UI_EditorContent::Wake() {
    GameObject* original = iOSManager::IsIOS() && !worked ? iOSManager::GetResource(_contentPrefab) : nullptr;
    if (!original) return;
    worked = true;
    std::vector<Transform*> downloaded;
    for (Transform* child : std::vector(transform.Children())) {
        const auto* item = child->GetComponent<ChooseButton>();
        if (item && item->gameObjectType == GameObjectType::LoadedBundle)
            downloaded.push_back(child);
        else
            Destroy(child->gameObject);
    }
    if (auto* grid = GetComponent<GridLayout>()) Destroy(grid);
    Transform& placed = Instantiate(*original, &transform).GetTransform();
    placed.SetLocalPose({}, Quaternion::Identity);
    newContent = placed;
    for (size_t i = 0; i < downloaded.size(); ++i) {
        downloaded[i]->SetParent(&placed, false);
        downloaded[i]->SetSiblingIndex(int(i));
    }
    StartRoutine(ArrangeLater());
}

Routine iOS_UI_EditorContent::ArrangeLater() {
    co_await Seconds(0.01f);
    gameObject.AddComponent<VerticalLayout>();
    if (GameObjectManager* registry = GameObjectManager::Instance()) registry->UpdateDownloadContent();
}

void iOS_UI_MainKelvaryPanel::DrawWindow() {
    using PellionCOnline::UI::Tools::UITools;
    const auto place = [](CanvasRect& rect, Vector2 lowerLeft, Vector2 upperRight) {
        UITools::SetLeft(rect, lowerLeft.x);
        UITools::SetBottom(rect, lowerLeft.y);
        UITools::SetRight(rect, -upperRight.x);
        UITools::SetTop(rect, -upperRight.y);
    };
    if (_backgroundImage) _backgroundImage->color = _backgroundColor;
    if (_scrollViewImage) _scrollViewImage->color = _scrollViewColor;
    if (auto* panel = GetComponent<CanvasRect>()) place(*panel, {59.677f, 0}, {-455.8734f, -175});
    for (const TabPreset& preset : _tabsItems) {
        if (preset.Content) {
            place(*preset.Content, {170, 132.3425f}, {170, 0});
            if (auto* grid = preset.Content->GetComponent<GridLayout>()) grid->columns = 4;
        }
        if (!preset.Tab) continue;
        if (!preset.setToTheRightCorner && _tabsRoot) preset.Tab->transform.SetParent(_tabsRoot.Get(), false);
        preset.Tab->SetSize({162.453f, 53.3332f});
        if (auto* image = preset.Tab->GetComponent<Image>()) {
            image->overrideSprite = _tabSprite;
            image->type = Image::Type::Sliced;
        }
        if (auto* title = preset.Tab->GetComponentInChildren<Text>(true)) {
            TextStyle style = title->Style();
            style.size = 26.9f;
            style.wraps = false;
            title->SetStyle(style);
            title->smallestSize = 0;
            title->SetText(preset.Title);
        }
        if (auto* badge = preset.Tab->GetComponentInChildren<MarkNew>(true))
            badge->GetComponent<CanvasRect>()->SetAnchoredPosition({145, 19});
    }
}

void iOS_CarController::Wake() {
    GameObject* original = iOSManager::IsIOS() && _androidBody ? iOSManager::GetResource(_iosBodyPrefab) : nullptr;
    if (!original) return;
    GameObject& body = Instantiate(*original, _androidBody->GetTransform().Parent());
    body.GetTransform().SetLocalPose({}, Quaternion::Identity);
    Destroy(*_androidBody);
    auto* car = GetComponentInParent<Trundor::CarController>(true);
    if (!car) return;
    car->Wheels.clear();
    for (Trundor::Wheel* wheel : body.GetComponentsInChildren<Trundor::Wheel>(true)) car->Wheels.emplace_back(wheel);
    car->BaseViews = {Ref<Renderer>(body.GetComponentInChildren<Renderer>(true))};
}

}  // namespace game
