/*
 * Creates the arena's lasting state when the singleton awakes, and connects the money to the saved
 * progress.
 */
#include "modes/arena/pvp/PvpArenaHandler.h"

#include "engine/data/Resources.h"

namespace game {

void PvpArenaHandler::AwakeSingleton() {
    Config = Resources().Load<PvpArenaConfig>("Configs/PvpArena");
    if (!Config) Config = std::make_shared<PvpArenaConfig>();  // the log says why it could not be loaded
    PvpArenaDataHandler = std::make_unique<game::PvpArenaDataHandler>(Config->DefaultCharactersCount);
    PvpArenaLoader = std::make_unique<game::PvpArenaLoader>(*this);
    Money = std::make_unique<Consumable>("PvpArenaMoney");
    // Set comes before the subscription, so restoring the saved amount does not save it again. Add
    // comes after it, so that the new total is saved.
    Money->Set(float(PvpArenaDataHandler->Data().Money));
    Money->Changed.Add(*this, &PvpArenaHandler::OnMoneyChanged);
    Money->Add(10000);
}

}  // namespace game
