#pragma once

namespace engine {

// Copies of things that another device moves are shown with a delay, so that there is always a newer message to move
// towards. This class finds the shortest delay that works: the time between two messages, plus what an uneven line
// needs. A pause in which nothing was sent does not make it longer.
//
// All times are in seconds. Sending times may come from another clock than `now`.
class ShowDelay {
public:
    // A message has come. `before`: when the message before it was sent.
    void Hear(double before, double now);
    // The copy has stood still since `time`, because nothing came. It goes on from there and catches up slowly.
    void GoOnFrom(double time, double now);
    double Shown(double now);  // the sending time whose state is to be shown in this frame

private:
    double usual = 0;  // the delay that the line needs
    double delay = 0;  // the present delay, which follows `usual` slowly
    double heardAt = 0, shownAt = 0;
    int words = 0;  // number of messages so far; stops counting once there are enough
};

}  // namespace engine
