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

// A client that attacks the server and the other players by the real protocol. It has a network address and a thread of
// its own, and tries one after the other what once did harm, and mixtures of it.
class HostileClient {
public:
    // `rooms` are the rooms of the players that it attacks. `only` is the number of the one attack that it
    // repeats, or -1 for all attacks.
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
    // Enters one of the players' rooms as a guest and sets `number` to its number there. Returns null if it is not let
    // in.
    std::unique_ptr<BareClient> Guest(int& number);
    // Returns a client that is connected to the server of a players' room, but has no ticket.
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

// Lets eight players in three rooms play on while hostile clients attack, and reports how well it went.
struct SiegeReport {
    double longestWait = 0;  // seconds until a player received another one's message
    double usualWait = 0;    // seconds that 99 of 100 messages don't exceed
    int messages = 0;
    int dropped = 0;  // players who lost their connection
    int newcomers = 0, turnedAway = 0;
    double longestEntrance = 0;  // seconds that a newcomer took to enter a room
    int attacks = 0;
};
SiegeReport Besiege(uint16_t port, int hostile, double seconds, const std::function<void()>& everySecond = {},
                    int onlyAttack = -1);
