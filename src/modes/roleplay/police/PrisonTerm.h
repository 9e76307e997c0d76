#pragma once

#include <optional>

#include "core/Singleton.h"
#include "engine/math/Vector.h"

namespace game {

class LocalPlayer;

// The time that the local player has to stay in his cell. He can't escape through a portal, with a jetpack, with the
// help of others or by dying: his next body appears in the cell for the rest of the term.
class PrisonTerm : public NewestSingleton<PrisonTerm> {
public:
    void Begin(Vector3 place, int seconds);
    bool IsOver() const { return !cell; }

    void AwakeSingleton() override;
    void LateUpdate() override;

private:
    void ReceiveNewBody(LocalPlayer& player);

    std::optional<Vector3> cell;
    double end = 0;  // game time
};

}  // namespace game
