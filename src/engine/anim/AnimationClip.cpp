#include "engine/anim/AnimationClip.h"

#include <algorithm>

namespace engine {

AnimationClip& AnimationClip::Body(std::function<HumanPose(float)> pose) {
    return Body([pose = std::move(pose)](float time, const Animator&) { return pose(time); });
}
AnimationClip& AnimationClip::Body(std::function<HumanPose(float, const Animator&)> pose) {
    body = std::move(pose);
    return *this;
}
AnimationClip& AnimationClip::Move(std::string path, Vectors way) {
    transformTracks.push_back({std::move(path), Channel::Move, std::move(way)});
    return *this;
}
AnimationClip& AnimationClip::Turn(std::string path, Vectors degrees) {
    transformTracks.push_back({std::move(path), Channel::Turn, std::move(degrees)});
    return *this;
}
AnimationClip& AnimationClip::Scale(std::string path, Vectors factors) {
    transformTracks.push_back({std::move(path), Channel::Scale, std::move(factors)});
    return *this;
}
AnimationClip& AnimationClip::Set(std::string path, std::string property, Part value,
                                  std::function<void(GameObject&, float)> set) {
    propertyTracks.push_back({std::move(path), std::move(property), std::move(value), std::move(set)});
    return *this;
}
AnimationClip& AnimationClip::SetParameter(std::string parameter, Part value) {
    return Set({}, std::move(parameter), std::move(value), {});
}
AnimationClip& AnimationClip::Call(float seconds, std::string method, Value value) {
    const auto later = std::upper_bound(events.begin(), events.end(), seconds,
                                        [](float time, auto& event) { return time < event.time; });
    events.insert(later, {seconds, std::move(method), std::move(value)});
    return *this;
}

}  // namespace engine
