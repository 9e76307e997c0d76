#pragma once

#include <string>

#include "core/boot/IMapButton.h"
#include "core/menu/MarkNew.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/render/Texture.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace game {

class AlphaSwitcher;
class LoadScreen;
class MainKelvaryPanel;
class MainPanelManager;

// Which kind of offline game is being started.
enum class SingleModType { None, Default, PvpArena };
struct CurrentGameData {
    static inline Static<game::SingleModType> SingleModType{game::SingleModType::None};
};

// The main menu. It keeps a panel open at all times and opens maps behind the loading screen.
class MainMenu : public Component {
public:
    static MainMenu* Instance() { return instance->Get(); }

    Ref<GameObject> _defaultHomePanel;  // its place is taken by the edition's home screen
    Ref<MainPanelManager> panelManager;
    Ref<LoadScreen> loadScreen;
    std::string mapName;  // opened last

    void LoadMap(const std::string& map) { StartRoutine(LoadMapAwait(map, "", -1, nullptr)); }
    void LoadMap(const std::string& map, const std::string& title, float fontSize, TextureRef picture) {
        StartRoutine(LoadMapAwait(map, title, fontSize, picture));
    }
    Routine LoadMapAwait(std::string name, std::string title, float fontSize, TextureRef picture);
    void LoadScene(const std::string& sceneName);
    bool IsActiveScene(const std::string& sceneName) const;

    void Wake() override;
    void Start() override { StartRoutine(Begin()); }
    void OnDestroy() override;

private:
    Routine Begin();
    Routine CheckAllPanelsCLosed();

    static inline Static<Ref<MainMenu>> instance;
};

// The tile of a map.
class MapButton : public Component, public INewMarkListener, public IMapButton {
public:
    std::string nameMap;
    std::string nameMapDisplay;  // for the loading screen
    Ref<GameObject> lockedObj;
    bool isNew = false;
    bool initButton = true;  // it listens to its own button

    void OnClick();
    void LoadMap();

    void CheckMark() override;
    std::string GetNameToSave() const override { return nameMap; }
    bool IsNew() const override { return isNew; }
    std::string MapId() const override { return nameMap; }
    bool NeedToDownload() const override { return needToDownload; }
    void SetNeedToDownload(bool value) override { needToDownload = value; }

    void Start() override;

private:
    void SetLocked(bool locked);

    Ref<Button> button;
    Ref<MarkNew> markNew;
    bool needToDownload = false;
};

// Leads to the games with others.
class MultiplayerButton : public Component {
public:
    void OpenMultiplayerWindow();
    void SendClickEvent();
    void Start() override;
};

// Opens the spawn panel at its game modes.
class ModesButton : public Component {
public:
    Ref<MainKelvaryPanel> _mainKelvaryPanel;

    void OnClick();
    void Show() { gameObject.SetActive(true); }
    void Hide() { gameObject.SetActive(false); }
    void Wake() override;
};

// Announces an event until it is over.
class EventPlate : public Component {
public:
    std::string _eventName;
    void Wake() override;
};

// Asks a new player for his age, once.
class AgePopup : public Component {
public:
    static constexpr const char *AgeSavedKey = "AgePopup_AgeSaved", *SavedAgeKey = "AgePopup_SavedAge";

    Ref<GameObject> _content;
    Ref<Slider> _ageSlider;
    Ref<Text> _ageText;
    Ref<Button> _confirmButton;
    Ref<AlphaSwitcher> _alphaSwitcher;
    int _maxAge = 100;

    void Open();
    void Close();
    void Wake() override;

private:
    void SliderChanged(float value);
    void Confirm();
    int _currentAge = 0;
};

// Leaves a map.
class MenuButton : public Component {
public:
    void Wake() override;

private:
    void Click();
};

namespace Online {

// Leaves a room.
class MenuButton : public Component {
public:
    static inline Static<Event<>> OnMenuButtonClicked;
    void Wake() override;

private:
    void Click();
};

}  // namespace Online

}  // namespace game
