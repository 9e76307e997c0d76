#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/anim/Tween.h"
#include "engine/base/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "menu/ColorPicker.h"
#include "weapons/WeaponType.h"
#include "weapons/blocks/BlocksConfig.h"

namespace game {

class Block;

// The button of a shape or a texture in the palette.
class BlockButton : public Component {
public:
    Ref<Image> preview;
    BlocksConfig::BlockRef Block;
    // Owned by the panel's config; null for the button of a shape.
    const BlocksConfig::BlockTexture* CurrentTexture = nullptr;

    void SetUpBlock(BlocksConfig::BlockRef block);
    void SetUpTexture(const BlocksConfig::BlockTexture& texture);
    void OnButtonClick();
};

// The palette of the block tool, with shapes, colours, textures and the size. It slides in when the player takes the
// tool, and out when he puts it away.
class BlocksPanel : public NewestSingleton<BlocksPanel> {
public:
    struct Tab {
        enum class OpenMode { Switch, Tween };
        struct OpenModeSettings {
            Vector2 openPos, closePos;
        };

        std::string name;
        Ref<CanvasRect> content;
        Ref<CanvasGroup> button;
        OpenMode openMode = OpenMode::Switch;
        OpenModeSettings openModeSettings;
        std::vector<Tab> subTabs;
        int currentSubTab = -1;
    };

    std::vector<Tab> tabs;
    Ref<GameObject> blockButtonPrefab;
    Ref<Transform> blockButtonsParent, textureButtonsParent;
    std::shared_ptr<const BlocksConfig> config;
    Ref<Slider> scaleSlider;
    Ref<Text> sliderScaleTxt;
    Ref<ColorPicker> colorPicker;
    Ref<GameObject> crashBlockButton;
    Ref<GameObject> shown;  // the whole palette with its buttons
    Ref<CanvasRect> panelPivot, switchButton, switchButtonOpenPoint, switchButtonClosePoint;
    Tab::OpenModeSettings panelOpenSettings;
    std::vector<Ref<BlockButton>> blockButtons, textureButtons;

    const BlocksConfig::BlockTexture* CurrentTexture() const { return currentTexture; }
    bool IsOpen() const { return open; }
    game::Block* Tool() const;

    void PickButton(BlockButton& button);
    void SwitchTab(const std::string& name);
    void SwitchSubTab(const std::string& name);
    void SwitchTabContentActivity(const Tab& tab, bool on);
    void SwitchPanelVisibility();
    void OnColorChange(Color color);
    void OnSliderValueChanged(float value);

    void AwakeSingleton() override;
    void Start() override;
    void OnDestroy() override;

private:
    using WeaponType = Ombrevo::Kestrune::WeaponType;

    void OnChangedWeapon(WeaponType type);
    void Slide(bool toOpen);
    Routine AddShapes();
    Routine AddTextures();
    BlockButton& AddButton(const Ref<Transform>& parent);

    const BlocksConfig::BlockTexture* currentTexture = nullptr;
    int currentTab = -1;
    bool open = false;  // also true while it is still opening
    Tween sliding;
};

// The button that removes the block that the player looks at.
class CrashBlockButton : public Component {
public:
    void OnClick();
};

}  // namespace game
