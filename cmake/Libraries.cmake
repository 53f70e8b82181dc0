find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(ZLIB REQUIRED)
find_package(OpenSSL REQUIRED)
pkg_check_modules(DEPENDENCIES REQUIRED IMPORTED_TARGET sdl2 epoxy freetype2 sndfile openal libcurl sqlite3 libenet flatbuffers box2d)

add_library(platform_libraries INTERFACE)
target_link_libraries(platform_libraries INTERFACE PkgConfig::DEPENDENCIES ZLIB::ZLIB OpenSSL::Crypto Threads::Threads)
