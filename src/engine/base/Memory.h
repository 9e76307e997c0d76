#pragma once

namespace engine {

// Gives back to the system what this thread has used and freed. For the end of large work beside the main thread.
void GiveBackScratch();

// Whether this process makes one world after another, as tests do. Then what they have in common is kept between them,
// though nobody has it at the moment.
inline bool makesManyWorlds = false;

}  // namespace engine
