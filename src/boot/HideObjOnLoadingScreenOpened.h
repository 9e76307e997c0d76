#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// Hides some objects while the download screen is open.
class HideObjOnLoadingScreenOpened : public Component {
public:
    std::vector<Ref<GameObject>> _objectsToHide;

    void OnEnable() override;
    void OnDisable() override;

private:
    void Hide() { SetAll(false); }
    void Show() { SetAll(true); }
    void SetAll(bool active);
};

}  // namespace game
