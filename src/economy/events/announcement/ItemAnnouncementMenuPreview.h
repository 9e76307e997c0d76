#pragma once

#include "economy/events/BlackFridayMenuPreview.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/render/WorldText.h"

namespace game::Logic::AnnouncementEvent::UI {

// Counts down to the end of the announcement, in a menu or on a map. It begins only when something switches it on after
// its first frame.
class ItemAnnouncementMenuPreview : public BlackFridayEvent::UI::BlackFridayMenuPreview {
public:
    static inline Static<Event<>> OnEventCompleted;  // of one on a map

    bool _isMenu = true;  // where it goes with the end
    Ref<GameObject> _waitingInfo, _finishedInfo;
    Ref<WorldText> _statusWriting, _timeWriting;  // on a map, in place of the texts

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
