#pragma once

namespace engine {

// Gives back to the system what this thread has used and freed. For the end of large work beside the main thread.
void GiveBackScratch();

}  // namespace engine
