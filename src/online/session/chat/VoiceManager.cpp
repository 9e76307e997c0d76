#include "online/session/chat/VoiceManager.h"

#include "engine/audio/VoiceRecorder.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "engine/platform/Platform.h"
#include "online/session/NetPlayer.h"
#include "online/session/chat/Chat.h"

namespace game {

void VoiceManager::Wake() {
    ToggleVoiceChat(false);
    voiceToggle->SetIsOn(false);
    voiceToggle->OnValueChanged.Add(*this, &VoiceManager::ToggleVoiceChat);
    Microphone().OnPacket.Add(*this, &VoiceManager::Send);
    Realtime().Receive(voiceEvent, Caller::Anybody, *this, &VoiceManager::Hear);
    RedrawView();
}

// Switches the microphone off, which outlives the room.
void VoiceManager::OnDestroy() { ToggleVoiceChat(false); }

// --- Speaking ---

void VoiceManager::ToggleVoiceChat(bool isOn) {
    switchingOn.Stop();
    if (isOn) {
        switchingOn = StartRoutine(SwitchOn());
    } else {
        Microphone().transmitting = false;
        Microphone().SetRecording(false);
    }
    RedrawView();
}

Routine VoiceManager::SwitchOn() {
    co_await AskForMicrophone();
    hears = true;
    Microphone().SetRecording(true);
    Microphone().transmitting = true;
    const auto chat = TarnwickOnline::Chat::Instance();
    if (!Microphone().isMissing || !chat) co_return;
    chat->SendLocalChatMessage("Server", "You have no microphone: the others cannot hear you",
                               TarnwickOnline::Chat::MessageType::Error);
    chat->ShowQuickChatTemp();
}

// Waits for the right to use the microphone. A player who refuses is not asked again, and stays silent.
Routine VoiceManager::AskForMicrophone() {
    constexpr const char* microphone = "microphone";
    Device& device = Platform().device;
    if (device.Check(microphone) != Permission::Granted) co_await device.Request(microphone);
    while (device.Check(microphone) != Permission::Granted) co_await NextFrame();
    Log::Info("Microphone permission granted!");
}

void VoiceManager::StopRecording() {
    voiceToggle->SetIsOn(false);
    RedrawView();
}

void VoiceManager::RedrawView() {
    _defaultView->SetActive(!IsRecording());
    _recordingView->SetActive(IsRecording());
}

// Packets are sent unreliably: a word that comes late is worth nothing.
void VoiceManager::Send(const Bytes& packet) { Realtime().RaiseEvent(voiceEvent, packet, Target::Others, false); }

// --- Hearing ---

void VoiceManager::Hear(const RoomEvent& event) {
    const Bytes* packet = event.data.If<Bytes>();
    const Room* room = Realtime().CurrentRoom();
    if (!hears || !packet || !room || !room->Find(event.sender)) return;
    auto& speaker = speakers[event.sender];
    if (!speaker) {
        speaker = gameObject.AddChild("Voice").AddComponent<VoiceSpeaker>();
        Place(event.sender, *speaker);
    }
    speaker->Play(*packet);
}

// The voice of a player without a body comes from everywhere.
void VoiceManager::Place(int player, VoiceSpeaker& speaker) const {
    const NetPlayer* body = NetPlayer::Of(player);
    speaker.spatialBlend = body ? 1.0f : 0.0f;
    if (body) speaker.transform.SetPosition(body->transform.Position() + Vector3::Up * 1.7f);
}

void VoiceManager::LateUpdate() {
    for (const auto& [player, speaker] : speakers)
        if (speaker) Place(player, *speaker);
}

void VoiceManager::OnPlayerLeft(Player& leaver) {
    const auto found = speakers.find(leaver.Number());
    if (found == speakers.end()) return;
    if (found->second) Destroy(found->second->gameObject);
    speakers.erase(found);
}

}  // namespace game
