#pragma once

#include "core/Singleton.h"
#include "engine/base/Routine.h"

namespace game {

class SavePresetsManager;

// Opens the list of saved maps, or saves at once.
class SaveButton : public SingletonHolder<SaveButton> {
public:
    enum class SaveButtonMode { OpenSaveMenu, SavePreset };

    Ref<SavePresetsManager> savePresetsManager;
    bool enableOnKelvary = false;  // the button is for the room where compositions are built
    SaveButtonMode buttonMode = SaveButtonMode::OpenSaveMenu;

    void Hide() { gameObject.SetActive(false); }
    void OnClick();

    void Wake() override { instance = Ref<SaveButton>(this); }
    void Start() override;
    void OnDestroy() override;
};

// Prepares the room where compositions are built: the player flies about and has no weapons.
class KelvaryRoomManager : public SingletonHolder<KelvaryRoomManager> {
public:
    void Wake() override { instance = Ref<KelvaryRoomManager>(this); }
    void Start() override { StartRoutine(SetUp()); }
    void OnDestroy() override { instance = Ref<KelvaryRoomManager>(); }

private:
    Routine SetUp();
};

}  // namespace game
