#pragma once

namespace game {

// Properties of the room that say whose something is, by his user id, and how he is called: each begins like this and
// ends in the number of the thing. While he is here only he changes them; else anybody who has no other one takes it
// for himself. The server keeps to it, as to what is KeptByHost and KeptByMatch.
//
//     static const KeptByOwner plots("PlotAreaOwner_", "PlotAreaOwnerName_");
struct KeptByOwner {
    KeptByOwner(const char* owner, const char* nickname);
};

}  // namespace game
