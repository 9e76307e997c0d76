#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/physics/Body.h"
#include "engine/render/Renderer.h"
#include "engine/ui/InputField.h"

// Small things that maps and templates are made lively with.
namespace game {

// Plays effects by their name and knows them by a number.
class EffectSpawner : public Component {
public:
    static EffectSpawner* Instance() { return instance->Get(); }

    int SpawnEffect(const std::string& effectName, Vector3 position);  // -1: there is no such effect
    void RemoveEffect(int id);

    void Wake() override { instance = Ref<EffectSpawner>(this); }

private:
    static inline Static<Ref<EffectSpawner>> instance;
    std::map<int, Ref<GameObject>> activeEffects;
    int nextEffectID = 0;
};

// An effect that clears itself away when its last particle is gone.
class FX : public Component {
public:
    bool _destroyOnFinish = true;

    void Initialize(std::function<void()> onFinished) { _onFinished = std::move(onFinished); }
    void Start() override;

private:
    void Finished();
    std::function<void()> _onFinished;
};

// Drops a copy every second, which stays ten seconds.
class PrefabSpawner : public Component {
public:
    Ref<GameObject> prefab;
    void OnEnable() override { StartRoutine(Spawn()); }

private:
    Routine Spawn();
};

// Scatters things over the ground that is marked for loot.
class PlaceholdersSpawner : public Component {
public:
    struct AdditionalArea {
        Ref<Transform> center;
        Vector3 boxSize;
        int amount = 0;
    };
    Vector3 boxSize;
    std::vector<Ref<GameObject>> freeHolders, adHolders;
    int adHolderChance = 0;  // per cent
    int iterations = 50;     // tries for each
    int amount = 0;
    float minDistToAnotherLoot = 5;
    std::vector<AdditionalArea> additionalAreas;

    void Start() override;

private:
    void Scatter(Vector3 center, Vector3 size, int count);
};

// Removes what was placed below it.
class PropsCleaner : public Component {
public:
    void Clean();
};

class DelayDeactivation : public Component {
public:
    float time = 1;  // seconds
    void Start() override { StartRoutine(Wait()); }

private:
    Routine Wait();
};

// Lets a sound begin once the player is there.
class DealySoundActivation : public Component {
public:
    void Start() override { StartRoutine(Wait()); }

private:
    Routine Wait();
};

class MaterialSetter : public Component {
public:
    std::string _materialPath;
    void Wake() override;
};

class AudioClipStorage : public Component {
public:
    std::vector<AudioClipRef> _clips;

    int ClipsCount() const { return int(_clips.size()); }
    AudioClipRef GetRandomClip() const;
    int GetNextClipIndex() const { return _currentIndex; }
    AudioClipRef GetClip(int index);  // the nearest there is

private:
    int _currentIndex = 0;
};

// Keeps the end of a long text in view while it is typed.
class InputFieldAutoScroll : public Component {
public:
    Ref<InputField> inputField;
    void Start() override;

private:
    void Scroll(const std::string& text);
};

// Other materials for some renderers.
struct ChangeMaterialItem {
    Ref<engine::Renderer> Renderer;
    std::vector<MaterialRef> Materials;
    void ChangeMaterial() const;
};
namespace Logic::IOS {
class ChangeMaterial_iOS : public Component {
public:
    std::vector<ChangeMaterialItem> _changeMaterialItems;
    void Start() override;
};
}  // namespace Logic::IOS

// The belt of an incinerator.
class Incinerator : public Component {
public:
    Ref<Renderer> beltMeshRenderer;
    float offsetSpeed = 0.4f;  // of the picture, a second
    void Wake() override;
    void Update() override;

private:
    int belt = -1;  // number of the material
    float offset = 0;
};

// Shuttles between two points below its parent.
class MoveRB : public Component {
public:
    Vector3 StartPosition, EndPosition;
    float Speed = 10;  // metres a second
    bool UseRBMovePosition = false;
    void Start() override;
    void PhysicsStep() override;

private:
    Vector3 start, end, target;  // in the world
};

// Tells the social platform that the game was opened.
class FBmnager : public Component {
public:
    void Wake() override;
};

struct CurrentPlatform {
    static constexpr bool IsEditor() { return false; }
    static constexpr bool IsStandalone() { return false; }
};

}  // namespace game
