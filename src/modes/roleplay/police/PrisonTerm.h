#pragma once

#include <optional>

#include "core/Singleton.h"
#include "engine/math/Vector.h"

namespace game {

class LocalPlayer;

// The time that the own player sits in his cell. He gets out neither through a portal, with a jetpack, with a friend's
// help nor by dying: his next body stands there for the rest of the term.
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
