#include "online/session/bl_AudioController.h"

#include <algorithm>

#include "core/SoundManager.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Log.h"
#include "engine/base/Scenes.h"
#include "online/session/bl_EventHandler.h"

namespace game::TarnwickOnline {

void bl_AudioController::Wake() {
    source = gameObject.AddComponent<AudioSource>([](AudioSource& made) { made.group = SoundManager::MainMixer; });
    bl_EventHandler::onLocalPlayerHitEnemy->Add(*this, &bl_AudioController::OnHit);
}

void bl_AudioController::PlayClip(std::string_view clipName) {
    const auto info = std::ranges::find(AudioBank, clipName, &AudioInfo::Name);
    if (info == AudioBank.end()) return Log::Warning("Clip: " + std::string(clipName) + " not found");
    source->PlayOneShot(info->Clip, info->Volume);
}

void bl_AudioController::OnHit(const ZarvekHitData&) { PlayClip("body-hit"); }

namespace {

const SceneBuilder sounds("MainGameplay_Online", 395, "MatchSounds", [](Scene&) {
    auto& controller = GameObject::Create("Match Sounds").AddComponent<bl_AudioController>();
    controller.AudioBank = {{"body-hit", MakeSound("hit", 3), 0.6f}};
});

}  // namespace

}  // namespace game::TarnwickOnline
