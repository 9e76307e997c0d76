#pragma once

namespace engine {

// How much later than it was said something is shown that another device moves. By then the next word has to be there:
// that takes the time between two words and as long as the line needs, as uneven as it is. What a silence has held up
// says nothing about the line.
//
// Seconds; what was said when may come from another clock.
class ShowDelay {
public:
    // The next word is here. The one before it was said then.
    void Hear(double before, double now);
    // It has stood since then, for want of news. It goes on from there, and catches up without haste.
    void GoOnFrom(double time, double now);
    double Shown(double now);  // what was said when is shown in this frame

private:
    double usual = 0;  // what the line needs
    double delay = 0;  // what is given now
    double heardAt = 0, shownAt = 0;
    int words = 0;  // that were heard, as far as it matters
};

}  // namespace engine
