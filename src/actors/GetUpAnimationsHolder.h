#pragma once

#include <array>
#include <map>

#include "core/Singleton.h"
#include "engine/math/Quaternion.h"

namespace game {

// How the topmost bones of a skeleton lie, by their place among its children.
struct PosesAndRotatesForGetUp {
    std::map<int, Vector3> poses;
    std::map<int, Quaternion> rotates;
};

// How a person lies who is about to get up: taken from two skeletons of the scene, on their belly and on their back.
class GetUpAnimationsHolder : public NewestSingleton<GetUpAnimationsHolder> {
public:
    Ref<Transform> bellyTransform, backTransform;
    std::array<PosesAndRotatesForGetUp, 2> posesAndRotatesForGetUps;  // belly, back

    void AwakeSingleton() override;
};

}  // namespace game
