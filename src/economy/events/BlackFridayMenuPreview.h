#pragma once

#include "economy/events/DatedEvent.h"
#include "engine/base/Component.h"
#include "engine/ui/Text.h"

namespace game::Logic::BlackFridayEvent::UI {

// A tile of the menu that counts down to an event and then to its end. It pulses while the event runs, and removes
// itself when the event is over.
class BlackFridayMenuPreview : public Component {
public:
    Ref<Text> _statusText, _timeText;
    Ref<GameObject> _glow;        // shown while the tile pulses
    Ref<Transform> _scalingUI;    // the part that pulses
    float _scaleTime = 0.8f;      // seconds that half a pulse takes
    float _checkInterval = 2.5f;  // real seconds before it checks for the first time whether the event is over

    // Returns the event. If it returns null, the tile removes itself.
    virtual const DatedEvent* GetEvent() const;
    bool IsEventEnded() const;

    void Start() override;
    void Update() override;
    void OnDisable() override { StopScale(); }

protected:
    void RedrawStatusText();
    void RedrawTimeText();
    void StartScale();
    void StopScale();
    virtual void SetStatusText(const std::string& text) { _statusText->SetText(text); }
    virtual void SetTimeText(const std::string& text) { _timeText->SetText(text); }
    void Remove();

    EventStatus _currentStatus = EventStatus::None;  // the status that is shown now
    double _lastUpdateTime = 0, _lastCheckTime = 0;  // real time

private:
    bool _isScaling = false;
};

class NYEventPreview2026 : public BlackFridayMenuPreview {
public:
    const DatedEvent* GetEvent() const override;
};

}  // namespace game::Logic::BlackFridayEvent::UI
