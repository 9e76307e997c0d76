#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <random>
#include <string>
#include <thread>
#include <vector>

#include "support/BareClient.h"

// A client that speaks the protocol and means ill. It comes from an address of its own, on a thread of its own, and
// does one thing after the other that once harmed the server or the other players, and mixtures of them.
class HostileClient {
public:
    // `rooms` are those of the players that it is to harm. With `only`, it does one of its things again and again.
    HostileClient(int number, uint16_t port, std::vector<std::string> rooms, int only = -1);
    ~HostileClient();

    int Attacks() const { return attacks; }

private:
    struct Attack {
        const char* name;
        void (HostileClient::*run)();
    };
    static const std::vector<Attack> all;

    void Work();
    std::unique_ptr<BareClient> Come();
    // As a guest in one of the players' rooms, with his number; null when he is not let in.
    std::unique_ptr<BareClient> Guest(int& number);
    // Connected to where a room of the players is, without a ticket.
    std::unique_ptr<BareClient> AtTheDoor();
    void Repeat(BareClient& client, int times, const std::function<engine::WireWriter(int)>& message);
    std::string Some(const char* what) { return what + std::to_string(number) + "." + std::to_string(random() % 50); }

    void AskForLockedRooms();
    void GuessCodes();
    void GuessPasswords();
    void ForgetCalls();
    void FillTheLog();
    void FillTheLobby();
    void SpoilTickets();
    void BoastOfProperties();
    void OpenManyConnections();
    void ReadNothing();
    void ClaimViews();
    void CallWithThousands();
    void StreamForNothing();
    void CloseTheRoom();
    void DestroyForeignObjects();
    void MakeObjects();
    void ShoutInTheChat();
    void ComeAndGo();
    void TakeEverything();
    void HandThingsToAndFro();
    void FillTheProperties();
    void TakeNames();
    void TalkNonsense();
    void FloodEvents();
    void SendOddKeys();
    void EnterTwice();
    void AnnouncePieces();
    void HoldBackTheFirstPacket();
    void ConfirmWhatNobodySent();
    void DemandThousandsOfRights();
    void HoardNothing();

    const int number;
    const uint16_t port;
    const std::vector<std::string> rooms;
    const int only;
    std::mt19937 random;
    std::atomic<bool> running = true;
    std::atomic<int> attacks = 0;
    std::thread thread;
};

// Eight players in three rooms play on while hostile clients do all that they can.
struct SiegeReport {
    double longestWait = 0;  // of a player for a message of another, seconds
    double usualWait = 0;    // what 99 of 100 messages do not exceed
    int messages = 0;
    int dropped = 0;  // players who lost their connection
    int newcomers = 0, turnedAway = 0;
    double longestEntrance = 0;  // seconds
    int attacks = 0;
};
SiegeReport Besiege(uint16_t port, int hostile, double seconds, const std::function<void()>& everySecond = {},
                    int onlyAttack = -1);
