#pragma once

#include <string>
#include <vector>

namespace engine {

class Player;

// Who receives a call by name or an event, and how:
//
//     view.Call(&Door::Open, Target::All.Buffered(), 90.0f);
class Target {
public:
    static const Target All;     // of a call: the sender runs it before his next statement
    static const Target Others;  // all but the sender
    static const Target Host;

    Target(const Player& player);
    explicit Target(std::vector<int> players) : group(Group::Listed), players(std::move(players)) {}

    // The sender waits for the server too, so that all see one order.
    Target ViaServer() const { return With(&Target::viaServer); }
    // Stored for those who join later, who get the stored calls in their order.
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

inline constinit const Target Target::All{Group::All};
inline constinit const Target Target::Others{Group::Others};
inline constinit const Target Target::Host{Group::Host};

}  // namespace engine
