#pragma once

#include "engine/base/Component.h"

namespace game {

// Snow that falls round the player, also while he drives. Only when playing alone.
class SnowEffect : public Component {
public:
    Ref<GameObject> _snowEffect;

    void Remove() { Destroy(gameObject); }

    void OnEnable() override;
    void Start() override { StartRoutine(WaitForPlayer()); }
    void OnDisable() override;
    void LateUpdate() override;

private:
    Routine WaitForPlayer();
    void OnViewSwitched(bool toCharacter);

    Ref<Transform> followed;
};

}  // namespace game
