# Warnings, optimisation, sanitizers, and the quicker tools where the machine has them.
add_library(kelvary_options INTERFACE)
# g++ 12 takes the sum of two texts for a write behind their end.
target_compile_options(kelvary_options INTERFACE -Wall -Wextra -Wno-array-bounds)
set(CMAKE_CXX_FLAGS_RELEASE "-O2")
target_compile_definitions(kelvary_options INTERFACE KELVARY_VERSION="${PROJECT_VERSION}")

if(KELVARY_SANITIZE)
  target_compile_options(kelvary_options INTERFACE -O1 -g1 -fsanitize=address,undefined -fno-sanitize-recover=undefined
    -fno-omit-frame-pointer)
  target_link_options(kelvary_options INTERFACE -fsanitize=address,undefined)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
  target_link_options(kelvary_options INTERFACE -fuse-ld=mold)
endif()
