#pragma once

#include <array>
#include <map>

#include "core/Singleton.h"
#include "engine/math/Quaternion.h"

namespace game {

// Positions and rotations of the topmost bones of a skeleton, by their index among the children.
struct PosesAndRotatesForGetUp {
    std::map<int, Vector3> poses;
    std::map<int, Quaternion> rotates;
};

// The poses from which people get up, on their belly and on their back. They are read from two skeletons in the scene.
class GetUpAnimationsHolder : public NewestSingleton<GetUpAnimationsHolder> {
public:
    Ref<Transform> bellyTransform, backTransform;
    std::array<PosesAndRotatesForGetUp, 2> posesAndRotatesForGetUps;  // belly, back

    void AwakeSingleton() override;
};

}  // namespace game
