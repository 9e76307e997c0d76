#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// A page of the multiplayer window, which shows one at a time.
class MultiplayerWindowModuleCore : public Component {
public:
    virtual void Show() { gameObject.SetActive(true); }
    virtual void Hide() { gameObject.SetActive(false); }
    virtual void ResetView() {}
};

}  // namespace game::TarnwickOnline
