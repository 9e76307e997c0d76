#pragma once

#include "economy/events/BlackFridayMenuPreview.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/render/WorldText.h"

namespace game::Logic::AnnouncementEvent::UI {

// Counts down to the end of the announcement, in the menu or on a map. It hides itself in its first frame; switch it on
// afterwards to start the countdown.
class ItemAnnouncementMenuPreview : public BlackFridayEvent::UI::BlackFridayMenuPreview {
public:
    static inline Static<Event<>> OnEventCompleted;  // raised by a countdown on a map

    bool _isMenu = true;  // true: it removes itself when the announcement ends
    Ref<GameObject> _waitingInfo, _finishedInfo;
    Ref<WorldText> _statusWriting, _timeWriting;  // on a map these are used instead of the texts

    const DatedEvent* GetEvent() const override;

    void Start() override { gameObject.SetActive(false); }
    void Update() override;

protected:
    void SetStatusText(const std::string& text) override;
    void SetTimeText(const std::string& text) override;

private:
    bool _completed = false;
};

}  // namespace game::Logic::AnnouncementEvent::UI
