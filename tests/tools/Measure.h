#pragma once

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/vehicles/TestTrack.h"

// Common parts of the measure_… programs that count faults. Each of them plays some situations with many things of the
// catalogue and prints a table. The table is the same in each run, so one can compare it with that of another build.
namespace game {

// Types of the catalogue that `fits` accepts, or only those of these names, if there are any.
inline std::vector<GameObjectType> FindTypes(
    const std::vector<std::string>& names,
    const std::function<bool(const CatalogueRow& row, const GameObject& original)>& fits) {
    const TestWorld world;
    std::vector<GameObjectType> found;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, row] : chapter.rows) {
            if (!names.empty() && !std::ranges::count(names, row.type)) continue;
            const auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            if (original && fits(row, *original)) found.push_back(type);
        }
    if (found.empty()) {
        std::fprintf(stderr, "This program measures nothing of that name. Names are those of assets/catalogue/.\n");
        std::exit(2);
    }
    return found;
}

// The box around everything solid of a thing.
inline Bounds SolidBounds(const GameObject& thing) {
    std::optional<Bounds> all;
    for (const Collider* part : thing.GetComponentsInChildren<Collider>()) {
        if (part->IsTrigger()) continue;
        if (all)
            all->Encapsulate(part->GetBounds());
        else
            all = part->GetBounds();
    }
    return all.value_or(Bounds{thing.GetTransform().Position(), {}});
}

// A table with a line for each situation: how often it was tried, how often each fault occurred, and with which things.
// The last line is the sum.
class FaultTable {
public:
    explicit FaultTable(std::vector<std::string> faults)
        : names(std::move(faults)), counts(names.size()), sums(names.size()) {
        std::printf("%-34s %6s", "", "tried");
        for (const std::string& name : names) std::printf("  %s", name.c_str());
        std::printf("\n");
    }

    // Adds a try to the current line. `occurred` tells for each fault whether this thing had it.
    void Count(GameObjectType thing, const std::vector<bool>& occurred) {
        ++tried;
        for (size_t fault = 0; fault < names.size(); ++fault) {
            if (!occurred.at(fault)) continue;
            ++counts[fault];
            ++things[std::string(NameOf(thing))];
        }
    }
    // Prints the current line and begins the next one.
    void EndLine(const std::string& situation) {
        PrintCounts(situation, tried, counts);
        for (const auto& [thing, times] : things) {
            std::printf("  %s", thing.c_str());
            if (times > 1) std::printf(" %d", times);
        }
        std::printf("\n");
        std::fflush(stdout);
        triedInAll += tried;
        for (size_t fault = 0; fault < names.size(); ++fault) sums[fault] += counts[fault];
        tried = 0;
        counts.assign(names.size(), 0);
        things.clear();
    }
    void PrintSum() const {
        PrintCounts("all", triedInAll, sums);
        std::printf("\n");
    }

private:
    void PrintCounts(const std::string& situation, int tries, const std::vector<int>& faults) const {
        std::printf("%-34s %6d", situation.c_str(), tries);
        for (size_t i = 0; i < names.size(); ++i) std::printf("  %*d", int(names[i].size()), faults[i]);
    }

    std::vector<std::string> names;  // of the faults
    int tried = 0, triedInAll = 0;
    std::vector<int> counts, sums;
    std::map<std::string, int> things;  // faults of each thing in the current line
};

}  // namespace game
