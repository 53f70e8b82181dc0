# Peers and resumed matches replay the same sums, so no operation may be fused or reordered.
add_compile_options(-ffp-contract=off -Wall -Wextra -Wno-unused-parameter -Wno-missing-field-initializers
                    -Wno-invalid-offsetof -Werror=overloaded-virtual -Werror=return-type)

if(GAME_SANITIZE)
  set(CMAKE_CXX_FLAGS_RELEASE "-O1 -g1")
  set(sanitizers -fsanitize=address,signed-integer-overflow,shift,bounds,integer-divide-by-zero,enum,bool,return,float-cast-overflow
                 -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_compile_options(${sanitizers} -Wno-maybe-uninitialized)  # the checks' own code sets that warning off
  add_link_options(${sanitizers})
elseif(GAME_THREAD_SANITIZE)
  set(CMAKE_CXX_FLAGS_RELEASE "-O1 -g1")
  add_compile_options(-fsanitize=thread)
  add_link_options(-fsanitize=thread)
else()
  set(CMAKE_CXX_FLAGS_RELEASE "-O2")
  if(CMAKE_CXX_COMPILER_ID STREQUAL GNU AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
    # GCC 12 sees faults of these kinds in its own inlined std::string. The tests' sanitizers find the real ones.
    add_compile_options(-Wno-array-bounds -Wno-restrict -Wno-stringop-overflow)
  endif()
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()
if(GAME_ALLOW_UNRESOLVED)
  add_link_options(-Wl,--unresolved-symbols=ignore-all -no-pie)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  # Precompiled headers and several checkouts of one tree share the cache.
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_MAXSIZE=20G CCACHE_PCH_EXTSUM=1 CCACHE_DEPEND=1 ${CCACHE})
  add_compile_options(-fpch-preprocess)
endif()

# A thin archive only names its objects: nothing is copied when one of them changes.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcT <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

# precompile(TARGET header ...): precompiled headers differ from folder to folder in bytes, though not in meaning. The compiler
# cache is told what they are made of instead, so that all checkouts on a machine share what one of them has compiled.
function(precompile target)
  target_precompile_headers(${target} PRIVATE ${ARGN})
  set(ground "${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_CXX_FLAGS_RELEASE} ${CMAKE_BUILD_TYPE} ${GAME_SANITIZE} ${GAME_THREAD_SANITIZE}")
  foreach(header ${ARGN})
    string(REGEX REPLACE "[<>]" "" name ${header})
    find_file(found ${name} PATHS ${CMAKE_SOURCE_DIR}/src NO_CACHE REQUIRED)
    file(SHA256 ${found} sum)
    string(APPEND ground " ${sum}")
    unset(found)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/Precompiled.h)
  endforeach()
  string(SHA256 sum "${ground}")
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.gch.sum CONTENT "${sum}")
endfunction()
