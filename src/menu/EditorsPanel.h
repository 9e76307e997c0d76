#pragma once

#include "engine/base/Component.h"
#include "services/AnalticsManager.h"

namespace game {

// The panel with the editors. It tells analytics when it is opened.
class EditorsPanel : public Component {
public:
    void OnEnable() override { AnalticsManager::Editors("editors_panel_opened"); }
};

}  // namespace game
