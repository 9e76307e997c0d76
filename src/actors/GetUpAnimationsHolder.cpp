#include "actors/GetUpAnimationsHolder.h"

namespace game {

void GetUpAnimationsHolder::AwakeSingleton() {
    const Ref<Transform> skeletons[] = {bellyTransform, backTransform};
    for (size_t i = 0; i < posesAndRotatesForGetUps.size(); ++i) {
        if (!skeletons[i]) continue;
        PosesAndRotatesForGetUp& lying = posesAndRotatesForGetUps[i];
        for (const Transform* bone : skeletons[i]->Children()) {
            lying.poses[bone->SiblingIndex()] = bone->LocalPosition();
            lying.rotates[bone->SiblingIndex()] = bone->LocalRotation();
        }
    }
}

}  // namespace game
