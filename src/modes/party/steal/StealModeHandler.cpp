#include "modes/party/steal/StealModeHandler.h"

#include <algorithm>

#include "catalogue/GameObjectManager.h"
#include "core/LoggerHelper.h"
#include "core/iOSManager.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavMesh.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/PlayerBot.h"
#include "modes/party/steal/SAB_Leaderboard.h"
#include "modes/party/steal/StealMode_SpotsHandler.h"
#include "services/GameMapEventsSender.h"

namespace game::Logic::StealMode {

void StealModeHandler::Wake() {
    instance = Ref<StealModeHandler>(this);
    if (const auto registry = GameObjectManager::Instance()) _gameObjectConfig = registry->gameObjectConfig;
    if (!_gameObjectConfig) _gameObjectConfig = std::make_shared<GameObjectConfig>();
    spawner = std::make_unique<game::Logic::StealMode::BrainrotsSpawner>(
        BrainrotsConfig::Instance(), [this](const std::string& name) { return FindTemplate(name); }, *this,
        *_roadStartPoint, *_roadEndPoint);
}

void StealModeHandler::OnDestroy() {
    if (Instance() == this) instance = Ref<StealModeHandler>();
}

Routine StealModeHandler::Begin() {
    // Bots can't walk before the navigation mesh is built.
    while (!GameMapEventsSender::IsMapLoadedNow() || !Navigation().IsBuilt()) co_await NextFrame();
    co_await LoadPack();
    int id = 0;
    for (const auto& point : _spawnPoints) {
        SpawnBot(point->Position(), point->Rotation(), ++id);
        co_await NextFrame();
    }
    SpawnRandomBrainrotsForBots();
    spawner->StartSpawningBrainrots();
    if (const auto board = SAB_Leaderboard::Instance()) board->Redraw();
}

// --- Templates ---

Task<> StealModeHandler::LoadPack() {
    if (!iOSManager::IsIOS() || _gameObjectConfig->loadBundlesInEditor)
        pack = co_await _gameObjectConfig->LoadBundleAsync(ItemsCategory);
}

GameObject* StealModeHandler::FindTemplate(const std::string& name) const {
    return pack ? pack->Load<GameObject>(name) : Resources().Load<GameObject>(BotPrefabPath + name);
}

// --- Bots ---

PlayerBot* StealModeHandler::GetBotById(int id) const {
    for (const auto& bot : _bots)
        if (bot && bot->PlayerInfo()->Id == id) return bot.Get();
    return nullptr;
}

void StealModeHandler::SpawnBot(Vector3 position, Quaternion rotation, int id) {
    const auto ground = Navigation().Nearest(position, 10);
    if (!ground) LoggerHelper::LogError("[StealModeHandler] SpawnBot(). Couldn't Sample position");
    const GameObject* original = FindTemplate(BotPrefabName);
    const auto bases = StealMode_SpotsHandler::Instance();
    StealMode_SpotsGroup* base = bases ? bases->GetNotOwnedSpots() : nullptr;
    if (!original || !base) {
        LoggerHelper::LogError(!original
                                   ? "[StealModHandler] Bot Prefab not found. Path: " + BotPrefabPath + BotPrefabName
                                   : "[StealModHandler] There is no base for another bot");
        return;
    }
    PlayerBot& bot = *Instantiate(*original, ground.value_or(position), rotation).GetComponent<PlayerBot>();
    const auto info = std::make_shared<StealMode_PlayerInfo>(id, Nicknames::GetName(), base);
    base->SetOwner(id, info);
    base->SetOwnerName(info->Nickname);
    _bots.emplace_back(bot);
    bot.Initialize(*_spawnArea, info);
}

// Gives all bots the same number of figures, as far as their bases have room.
void StealModeHandler::SpawnRandomBrainrotsForBots() {
    const int count = Random().Range(1, 7);
    for (const auto& bot : _bots) {
        const int id = bot->PlayerInfo()->Id;
        for (int i = 0; i < count; ++i) {
            StealMode_Spot* spot = StealMode_SpotsHandler::Instance()->TryGetEmptySpot(id);
            if (!spot) break;
            if (Brainrot* figure = spawner->SpawnRandomBrainrot(3, false)) figure->SetToSpotInstant(*spot, id);
        }
    }
}

}  // namespace game::Logic::StealMode
