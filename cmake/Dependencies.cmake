# Libraries, all of them Debian packages; packages.txt lists what ./play and ./test install.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
foreach(library bullet sdl2 epoxy freetype2 fribidi openal libenet libcurl libcrypto libpng libjpeg libzip opus)
  pkg_check_modules(${library} REQUIRED IMPORTED_TARGET ${library})
endforeach()

add_library(engine_dependencies INTERFACE)
foreach(library bullet sdl2 epoxy freetype2 fribidi openal libenet libcurl libcrypto libpng libjpeg libzip opus)
  target_link_libraries(engine_dependencies INTERFACE PkgConfig::${library})
endforeach()
target_link_libraries(engine_dependencies INTERFACE Threads::Threads crypt)
target_link_libraries(engine_dependencies INTERFACE Recast Detour)  # these bring no package file
