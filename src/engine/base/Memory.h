#pragma once

namespace engine {

// Returns memory that this thread has used and freed to the system. Call it after large work on a background thread.
void GiveBackScratch();

// True in a process that makes one world after another, as tests do. Data that worlds share, such as models, is then
// kept for the next world even while nothing uses it.
inline bool makesManyWorlds = false;

}  // namespace engine
