/*
 * Checks that enumerator names are read correctly from two spellings of a function signature, and
 * that a value written as a cast gets no name.
 */
#include "engine/base/EnumNames.h"

#include <gtest/gtest.h>

namespace engine {

TEST(EnumNames, AreReadFromTheTextOfEachCompiler) {
    for (const char* written :
         {"const char* WriteEnum() [with E = A::Fruit; E ...values = {A::Fruit::Fig, (A::Fruit)1, A::Fruit::Pear}]",
          "const char *WriteEnum() [E = A::Fruit, values = <A::Fruit::Fig, (A::Fruit)1, A::Fruit::Pear>]"})
        EXPECT_EQ(detail::EnumTable(written).Names(), (std::map<int, std::string>{{0, "Fig"}, {2, "Pear"}})) << written;
}

}  // namespace engine
