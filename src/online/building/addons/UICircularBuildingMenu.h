#pragma once

// No scene of the game has any of these components.

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/input/Key.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"

namespace game::BrevaltCOnline {

class BuildingPart;

class UICircularBuildingMenuButton : public Component, public HandlesClick {
public:
    Ref<Image> m_UIIconImage;
    Ref<Text> m_UIText, m_UIDescriptionText;
    Event<> m_Action;
    Ref<BuildingPart> m_BuildingPart;
    float angle = 0;  // degrees on the circle

    void OnPointerClick(Pointer&) override { m_Action(); }
};

// Shows building parts and modes in a ring around the pointer.
class UICircularBuildingMenu : public Features::Runtime::Bases::Singleton<UICircularBuildingMenu> {
public:
    enum class PlatformTarget { STANDALONE, GAMEPAD, ANDROID, XR };
    struct CircularButtonSettings {
        std::string m_Name, m_Description;
        SpriteRef m_Icon;
        Event<> m_Action;
        Ref<BuildingPart> m_BuildingPart;
    };
    struct CircularCategory {
        std::string m_Name = "New Category";
        std::vector<CircularButtonSettings> m_Buttons;
        std::vector<Ref<UICircularBuildingMenuButton>> m_InstancedButtons;
        Ref<Transform> m_ContentTransform;
    };

    int m_DefaultCategory = 0;
    PlatformTarget m_PlatformTarget = PlatformTarget::STANDALONE;
    bool m_InputLockCursor = true;
    Key m_KeyboardToggleKey = Key::Tab;
    std::vector<Ref<GameObject>> m_DisableGameObjectsWhenOpen;
    Ref<CanvasGroup> m_CanvasGroup;
    Ref<Image> m_UICircularSelectionFillImage, m_UICircularSelectionCenterFillImage, m_UICircularSelectionIcon;
    Ref<Text> m_UICircularSelectionText, m_UICircularSelectionDescription;
    Ref<UICircularBuildingMenuButton> m_UICircularButtonPrefab;
    Color m_UICircularButtonNormalColor, m_UICircularButtonHoverColor;
    float m_UICircularButtonNormalScale = 1, m_UICircularButtonHoverScale = 1.1f;
    float m_UICircularButtonSpacing = 160;  // radius of the ring
    std::vector<CircularCategory> m_Categories;

    bool IsOpened() const { return m_IsOpened; }
    void OpenMenu();  // opens the menu, or closes it when it is open
    void CloseMenu();
    void RefreshMenu();
    void ChangeCategory(int index);
    void RefreshButtons();
    void SelectBuildingPart(const std::string& name);
    void SelectPlacingMode();
    void SelectDestroyMode();
    void SelectEditingMode();
    void SetCursorState(bool open) const;

    void OnEnable() override { RefreshMenu(); }
    void Update() override;

private:
    CircularCategory* Current();
    UICircularBuildingMenuButton* Pointed();
    void Show(UICircularBuildingMenuButton& selected);

    int m_CurrentCategory = 0;
    bool m_IsOpened = false;
};

}  // namespace game::BrevaltCOnline
