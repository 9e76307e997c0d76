#pragma once

#include "core/Singleton.h"
#include "engine/base/Routine.h"

namespace game {

class SavePresetsManager;

// Opens the player's saved maps, or saves at once.
class SaveButton : public SingletonHolder<SaveButton> {
public:
    enum class SaveButtonMode { OpenSaveMenu, SavePreset };

    Ref<SavePresetsManager> savePresetsManager;
    bool enableOnKelvary = false;  // belongs into the room for compositions
    SaveButtonMode buttonMode = SaveButtonMode::OpenSaveMenu;

    void Hide() { gameObject.SetActive(false); }
    void OnClick();

    void Wake() override { instance = Ref<SaveButton>(this); }
    void Start() override;
    void OnDestroy() override;
};

// Makes a scene the room for compositions: the player flies about and has no weapons.
class KelvaryRoomManager : public SingletonHolder<KelvaryRoomManager> {
public:
    void Wake() override { instance = Ref<KelvaryRoomManager>(this); }
    void Start() override { StartRoutine(SetUp()); }
    void OnDestroy() override { instance = Ref<KelvaryRoomManager>(); }

private:
    Routine SetUp();
};

}  // namespace game
