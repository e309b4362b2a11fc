# Debian packages; `packages.txt` lists their names.
find_package(PkgConfig REQUIRED)
find_package(Freetype REQUIRED)
find_package(CURL REQUIRED)
find_package(SQLite3 REQUIRED)
find_package(ZLIB REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(Threads REQUIRED)
pkg_check_modules(SDL2 REQUIRED IMPORTED_TARGET sdl2)
set_property(TARGET PkgConfig::SDL2 PROPERTY INTERFACE_COMPILE_OPTIONS)  # a define that spoils precompiled headers
pkg_check_modules(EPOXY REQUIRED IMPORTED_TARGET epoxy)
pkg_check_modules(OPENAL REQUIRED IMPORTED_TARGET openal)
pkg_check_modules(SNDFILE REQUIRED IMPORTED_TARGET sndfile)
pkg_check_modules(TURBOJPEG REQUIRED IMPORTED_TARGET libturbojpeg)
find_package(PNG REQUIRED)
pkg_check_modules(BULLET REQUIRED bullet)  # single precision; "bullet-float64" has the same headers
add_library(bullet INTERFACE)  # rigid bodies only; the package's own description adds soft ones
target_include_directories(bullet SYSTEM INTERFACE ${BULLET_INCLUDE_DIRS})
target_link_libraries(bullet INTERFACE BulletDynamics BulletCollision LinearMath)
find_path(RECAST_HEADERS Recast.h PATH_SUFFIXES recastnavigation REQUIRED)  # comes without a description
add_library(recast INTERFACE)
target_include_directories(recast SYSTEM INTERFACE ${RECAST_HEADERS})
target_link_libraries(recast INTERFACE Recast Detour)
find_package(TinyGLTF REQUIRED)
pkg_check_modules(FRIBIDI REQUIRED IMPORTED_TARGET fribidi)
find_package(nlohmann_json REQUIRED)
find_package(Python3 REQUIRED COMPONENTS Interpreter)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
