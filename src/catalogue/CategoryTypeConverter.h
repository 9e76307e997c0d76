#pragma once

#include "catalogue/GameObjectCategory.h"
#include "core/GameObjectType.h"
#include "engine/base/EnumNames.h"

namespace game {

// Finds the chapter of the catalogue for an object that the maker's server announces.
struct CategoryTypeConverter {
    static ChapterType ConvertToChapterType(TarnwickOnline::GameObjectCategory category) {
        if (category == TarnwickOnline::GameObjectCategory::Constructions) return ChapterType::Buildings;
        return EnumFromName<ChapterType>(NameOf(category)).value_or(ChapterType::Enemies);
    }
};

}  // namespace game
