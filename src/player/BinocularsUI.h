#pragma once

#include <functional>
#include <vector>

#include "core/Singleton.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Text.h"

namespace game {

class CameraFieldOfView;

// Unfolds panels from a strip to their full height, with a white flash, and folds them away again.
class UnfoldingAnimationUI : public Component {
public:
    struct UnfoldingElements {
        Ref<CanvasRect> RectTransform;
        Ref<CanvasGroup> WhiteOverlay;
        float MinRectHight = 50, MaxRectHight = 400;  // canvas units
    };
    std::vector<UnfoldingElements> _unfoldingElements;
    float _showAnimationTime = 0.4f, _hideAnimationTime = 0.4f;

    void Show();
    void Hide(std::function<void()> onComplete);  // calls `onComplete` once for each panel
};

// The view through the binoculars: the frame, the distance to the thing in the middle, and how steeply the player
// looks.
class BinocularsUI : public NewestSingleton<BinocularsUI> {
public:
    Ref<CanvasGroup> vignette;
    Ref<GameObject> content;
    Ref<UnfoldingAnimationUI> unfoldingAnimationUI;
    Ref<Text> distanceText;
    Ref<CanvasRect> lookAngleDisplayRect_L, lookAngleDisplayRect_R;
    float minAngleDisplayY = 20, maxAngleDisplayY = 94;
    float minCameraAngle = -90, maxCameraAngle = 90;
    float angleDisplayMoveSpeed = 10;
    Ref<CameraFieldOfView> cameraFieldOfView;
    bool isShown = false;

    void Show();
    void Hide();
    void ShowVignette();
    void HideVignette();
    void RedrawDistance();
    void UpdateRotationDisplayPosition();

    void AwakeSingleton() override;
    void Update() override;

private:
    float defaultAngleDisplayPosY = 0;
    float lastDistance = -1;
};

}  // namespace game
