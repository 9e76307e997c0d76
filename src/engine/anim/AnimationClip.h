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

// Calls a method by its name on the object of the animator, when the clip passes `time`.
struct AnimationEvent {
    float time = 0;  // seconds of the clip
    std::string method;
    Value value;  // the method's argument; if it is nothing, there is none
};

// A movement. Its values are functions of the time in the clip, from 0 at the start to 1 at the end; a Curve can be
// such a function. One clip serves any number of objects. Parts that an object lacks are left out, so a clip also works
// for a thing without a body.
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
    // How the clip moves the whole object, in the object's own directions: metres and degrees a second.
    Vector3 rootVelocity;
    float rootTurn = 0;

    using Part = std::function<float(float)>;
    using Vectors = std::function<Vector3(float)>;

    // Poses the body of a person. The second form may look at the animator's parameters.
    AnimationClip& Body(std::function<HumanPose(float)> pose);
    AnimationClip& Body(std::function<HumanPose(float, const Animator&)> pose);

    // Moves, turns (in degrees) or scales a child from how it rests. `path` leads to the child; empty: the object
    // itself.
    AnimationClip& Move(std::string path, Vectors way);
    AnimationClip& Turn(std::string path, Vectors degrees);
    AnimationClip& Scale(std::string path, Vectors factors);

    // Changes anything else of a child by calling `set`. Clips that use the same name for the property blend.
    AnimationClip& Set(std::string path, std::string property, Part value, std::function<void(GameObject&, float)> set);
    // Sets a float parameter of the animator.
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
