#pragma once

// Names of the engine's classes, for headers that only mention them.
namespace engine {

class Animator;
class AudioSource;
class Body;
class Camera;
class Clock;
class Collider;
class Component;
class GameObject;
class Light;
class Object;
class RandomSource;
class Routine;
class Scene;
class Transform;
class World;
struct CallInfo;
struct Collision;
struct ControllerHit;
struct ParticleHit;
template <class T> class Ref;
template <class T> class Task;

}  // namespace engine

// Code of the game uses the engine's names without a prefix. If the game has a class of the same name, that one is
// meant.
namespace game {
using namespace engine;
}
