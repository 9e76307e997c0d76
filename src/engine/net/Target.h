#pragma once

#include <string>
#include <vector>

namespace engine {

class Player;

// The receivers of a call by name or of an event, and how it reaches them:
//
//     view.Call(&Door::Open, Target::All.Buffered(), 90.0f);
class Target {
public:
    static const Target All;     // a call runs on the sending device at once
    static const Target Others;  // all but the sender
    static const Target Host;

    Target(const Player& player);
    explicit Target(std::vector<int> players) : group(Group::Listed), players(std::move(players)) {}

    // A call also comes back to its sender from the server and runs there only then, so that all devices run calls in
    // the same order.
    Target ViaServer() const { return With(&Target::viaServer); }
    // Also stored for players who join later; they get the stored calls in their order.
    Target Buffered() const { return With(&Target::buffered); }
    // Buffered, and the older stored call of this method on this object is forgotten. For values such as a timer,
    // never for calls that count or add. Calls about different things do not replace each other.
    Target LatestOnly(std::string about = {}) const {
        Target target = Buffered().With(&Target::latestOnly);
        if (!about.empty()) target.about = std::move(about);
        return target;
    }

    bool IsLatestOnly() const { return latestOnly; }

private:
    friend class RealtimeClient;
    enum class Group : unsigned char { All, Others, Host, Listed };

    constexpr explicit Target(Group group) : group(group) {}
    Target With(bool Target::*option) const {
        Target target = *this;
        target.*option = true;
        return target;
    }

    Group group;
    bool viaServer = false, buffered = false, latestOnly = false;
    std::vector<int> players;
    std::string about;
};

inline const Target Target::All{Group::All};
inline const Target Target::Others{Group::Others};
inline const Target Target::Host{Group::Host};

}  // namespace engine
