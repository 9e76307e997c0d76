#pragma once

#include <map>

#include "core/Singleton.h"
#include "engine/audio/VoiceSpeaker.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeListener.h"
#include "engine/net/RealtimeRecords.h"
#include "engine/ui/Toggle.h"

namespace game {

// Lets the players of a room talk. A player hears the others, each from where he stands, as soon as he has switched the
// voice on once. His own voice is sent only while it is on.
class VoiceManager : public game::Singleton<VoiceManager>, public RealtimeListener {
public:
    static constexpr uint8_t voiceEvent = 140;  // code of the voice packets

    Ref<Toggle> voiceToggle;
    Ref<GameObject> _defaultView, _recordingView;  // the looks of the button

    bool IsRecording() const { return voiceToggle && voiceToggle->IsOn(); }
    void ToggleVoiceChat(bool isOn);
    void StopRecording();  // screens that cover the game call it, too
    void RedrawView();

    void OnPlayerLeft(Player& leaver) override;
    void Wake() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    Routine SwitchOn();
    static Routine AskForMicrophone();
    void Send(const Bytes& packet);
    void Hear(const RoomEvent& event);
    void Place(int player, VoiceSpeaker& speaker) const;

    bool hears = false;  // the voice was switched on at least once
    RoutineHandle switchingOn;
    std::map<int, Ref<VoiceSpeaker>> speakers;  // by the players' numbers
};

}  // namespace game
