#pragma once

#include <string>
#include <string_view>

namespace engine {

// The name of a state, layer or parameter, or its hash. Code that asks every frame keeps the hash.
struct AnimatorName {
    int hash = 0;

    constexpr AnimatorName() = default;
    constexpr AnimatorName(int hash) : hash(hash) {}
    constexpr AnimatorName(std::string_view name) : hash(Hash(name)) {}
    constexpr AnimatorName(const char* name) : hash(Hash(name)) {}
    AnimatorName(const std::string& name) : hash(Hash(name)) {}

    static constexpr int Hash(std::string_view name) {
        unsigned hash = 2166136261u;
        for (char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
        return static_cast<int>(hash);
    }
    friend constexpr bool operator==(AnimatorName, AnimatorName) = default;
};

}  // namespace engine
