#pragma once

#include "economy/events/DatedEvent.h"
#include "engine/base/Component.h"
#include "engine/ui/Text.h"

namespace game::Logic::BlackFridayEvent::UI {

// A tile that counts down to an event and then to its end, when it goes. It pulses while the event runs.
class BlackFridayMenuPreview : public Component {
public:
    Ref<Text> _statusText, _timeText;
    Ref<GameObject> _glow;        // shown while it pulses
    Ref<Transform> _scalingUI;    // what pulses
    float _scaleTime = 0.8f;      // seconds of half a pulse
    float _checkInterval = 2.5f;  // real seconds until it first looks whether the event is over

    // Null, and the tile goes, when there is no such event.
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

    EventStatus _currentStatus = EventStatus::None;  // as it was last drawn
    double _lastUpdateTime = 0, _lastCheckTime = 0;  // real time

private:
    bool _isScaling = false;
};

class NYEventPreview2026 : public BlackFridayMenuPreview {
public:
    const DatedEvent* GetEvent() const override;
};

}  // namespace game::Logic::BlackFridayEvent::UI
