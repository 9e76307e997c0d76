#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/anim/HumanPose.h"
#include "engine/base/Value.h"

namespace engine {

class Animator;
class GameObject;

// Calls a method by its name on the object of the animator, when the clip passes the moment.
struct AnimationEvent {
    float time = 0;  // seconds of the clip
    std::string method;
    Value value;  // handed over when it is something
};

// A movement: functions of the part of the clip that has passed, 0 to 1. Curves fit too. One clip serves any number of
// objects; what an object lacks is left out, so a clip also works for a thing without a body.
//
//     auto wave = std::make_shared<AnimationClip>("Wave", 0.8f);
//     wave->Turn("Body/Arm", [](float t) { return Vector3(0, 0, 60 * std::sin(t * 2 * Pi)); })
//          .Call(0.4f, "Greet");
class AnimationClip {
public:
    explicit AnimationClip(std::string name, float length = 1, bool loops = false)
        : name(std::move(name)), length(length), loops(loops) {}

    std::string name;
    float length;  // seconds, above 0
    bool loops;
    // The way of the whole object while it plays, in its own directions: metres and degrees a second.
    Vector3 rootVelocity;
    float rootTurn = 0;

    using Part = std::function<float(float)>;
    using Vectors = std::function<Vector3(float)>;

    // The body of a person. The second form may look at the animator's parameters.
    AnimationClip& Body(std::function<HumanPose(float)> pose);
    AnimationClip& Body(std::function<HumanPose(float, const Animator&)> pose);

    // A child by its path, or the object itself with an empty one: moved from, turned from (degrees) or scaled from how
    // it rests.
    AnimationClip& Move(std::string path, Vectors way);
    AnimationClip& Turn(std::string path, Vectors degrees);
    AnimationClip& Scale(std::string path, Vectors factors);

    // Anything else of a child, under a name of its own. Clips that set the same property blend.
    AnimationClip& Set(std::string path, std::string property, Part value, std::function<void(GameObject&, float)> set);
    // A float parameter of the animator.
    AnimationClip& SetParameter(std::string parameter, Part value);

    AnimationClip& Call(float seconds, std::string method, Value value = {});

    enum class Channel { Move, Turn, Scale };
    struct TransformTrack {
        std::string path;
        Channel channel;
        Vectors value;
    };
    struct PropertyTrack {
        std::string path, property;  // a parameter when `set` is empty
        Part value;
        std::function<void(GameObject&, float)> set;
    };
    std::function<HumanPose(float, const Animator&)> body;
    std::vector<TransformTrack> transformTracks;
    std::vector<PropertyTrack> propertyTracks;
    std::vector<AnimationEvent> events;  // by time
};

using AnimationClipRef = std::shared_ptr<const AnimationClip>;

}  // namespace engine
