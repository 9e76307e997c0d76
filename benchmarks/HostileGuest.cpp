#include "game/online/HostileGuest.h"

#include "Compare.h"

// A frame of two friends and their server while a guest sends everything that can be sent in their room, a hundred
// times a second, against a frame in which the guest is silent.
void BenchmarkHostileGuest() {
    game::Tirade room;
    const double silent = room.Hold(2);
    const auto things = room.Everything();
    std::vector<double> frames;
    for (size_t i = 0; i < things.size(); i += game::Tirade::atOnce) {
        GoesOn();
        const size_t end = std::min(things.size(), i + game::Tirade::atOnce);
        frames.push_back(room.Hold(1, {things.begin() + i, things.begin() + end}));
        room.ComeBack();
    }
    std::ranges::nth_element(frames, frames.begin() + frames.size() / 2);
    const double loud = frames[frames.size() / 2];
    std::printf("hostile_guest %.2f %.2f %.2f\n", 1e6 * loud, 1e6 * silent, loud / silent);
}
