#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// One of the things that the multiplayer window shows in turn.
class MultiplayerWindowModuleCore : public Component {
public:
    virtual void Show() { gameObject.SetActive(true); }
    virtual void Hide() { gameObject.SetActive(false); }
    virtual void ResetView() {}
};

}  // namespace game::TarnwickOnline
