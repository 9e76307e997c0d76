// Adds the objects to the play scene that actors need to fight.

#include "actors/ActorsController.h"
#include "actors/GetUpAnimationsHolder.h"
#include "core/PlayLayer.h"
#include "engine/anim/HumanoidPoses.h"
#include "engine/base/World.h"

namespace game {

// Makes the bones, without a body, of a person who begins to get up.
static Transform& LyingSkeleton(Transform& parent, HumanMove move) {
    const HumanPose pose = HumanoidPoses::At(move, 0);
    Transform& root = parent.AddChild("Lying");
    std::array<Transform*, HumanBoneCount> bones;
    for (int i = 0; i < HumanBoneCount; ++i) {
        const HumanBoneInfo& info = HumanBones[i];
        bones[i] = &GameObject::Create(std::string(info.name), i ? bones[int(info.parent)] : &root).GetTransform();
        bones[i]->SetLocalPose(info.position + (i ? Vector3::Zero : pose.hips), pose.turns[i]);
    }
    return root;
}

static const PlayLayer actors(400, "Actors", [](Scene&) {
    GameObject::Create("ActorsController").AddComponent<ActorsController>([](ActorsController& list) {
        list.enemiesTypes = EnemiesTypes::Standard();
    });
    GameObject& poses = GameObject::Create("GetUpPoses");
    poses.AddComponent<GetUpAnimationsHolder>([&](GetUpAnimationsHolder& holder) {
        holder.bellyTransform = LyingSkeleton(poses.GetTransform(), HumanMove::GetUpFromBelly);
        holder.backTransform = LyingSkeleton(poses.GetTransform(), HumanMove::GetUpFromBack);
    });
});

}  // namespace game
