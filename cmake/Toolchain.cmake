# Warnings, optimisation, sanitizers, and the quicker tools where the machine has them.
add_library(kelvary_options INTERFACE)
# g++ 12 wrongly warns that adding two strings writes past their end.
target_compile_options(kelvary_options INTERFACE -Wall -Wextra -Wno-array-bounds)
if(CMAKE_CXX_COMPILER_VERSION VERSION_GREATER_EQUAL 13)
  # It wrongly warns that references to things in a cache outlive them.
  target_compile_options(kelvary_options INTERFACE -Wno-dangling-reference)
endif()
set(CMAKE_CXX_FLAGS_RELEASE "-O2")
target_compile_definitions(kelvary_options INTERFACE KELVARY_VERSION="${PROJECT_VERSION}")

if(KELVARY_SANITIZE)
  # These checks find memory that is used after it was freed, accesses past its end, and overflowing numbers. Checks of
  # each pointer and of local variables are off: they double the compile time and find only what crashes anyway.
  target_compile_options(kelvary_options INTERFACE -O1 -g1 -fno-omit-frame-pointer
    -fsanitize=address,undefined -fno-sanitize=null,alignment,object-size,pointer-overflow,vptr
    -fno-sanitize-recover=undefined -fno-sanitize-address-use-after-scope
    "SHELL:--param asan-stack=0" "SHELL:--param asan-globals=0")
  target_link_options(kelvary_options INTERFACE -fsanitize=address,undefined)
else()
  # The same wrong warning of g++ 12, which appears only at full optimisation.
  target_compile_options(kelvary_options INTERFACE -Wno-stringop-overflow)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  # These settings let several copies of the project share one compiler cache.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
    CCACHE_SLOPPINESS=time_macros ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
  target_link_options(kelvary_options INTERFACE -fuse-ld=mold)
endif()

# The compiler takes about 1.3 GB for a large batch of joined sources, and ninja starts two more than there are cores.
# So there are only as many at once as the memory holds beside 1 GB for the rest of the system, but at least one.
cmake_host_system_information(RESULT memory QUERY TOTAL_PHYSICAL_MEMORY)  # in MiB
math(EXPR jobs "(${memory} - 1000) / 1300")
if(jobs LESS 1)
  set(jobs 1)
endif()
set_property(GLOBAL PROPERTY JOB_POOLS compile=${jobs})
set(CMAKE_JOB_POOL_COMPILE compile)
