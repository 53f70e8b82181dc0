find_package(GTest REQUIRED)
enable_testing()

collect_sources(testSources tests)
list(REMOVE_ITEM testSources ${sceneSources})
add_executable(tests)
add_sources(tests tests ${testSources})
target_link_libraries(tests PRIVATE scenes GTest::gmock GTest::gtest)
precompile(tests <Precompiled.h> <gtest/gtest.h>)
add_dependencies(tests made_content floors)

file(GLOB_RECURSE sources CONFIGURE_DEPENDS src/*.h src/*.cpp)
add_custom_command(VERBATIM OUTPUT floors.stamp
  COMMAND Python3::Interpreter tools/floors.py
  COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/floors.stamp
  DEPENDS tools/floors.py README.md ${sources} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} COMMENT "Order of the folders")
add_custom_target(floors DEPENDS floors.stamp)

# One process holds one world at a time, so the shards are processes. The limit is for hangs: a busy machine may need long.
set(shards 16)
math(EXPR last "${shards} - 1")
foreach(shard RANGE ${last})
  add_test(NAME shard${shard} COMMAND tests --gtest_brief=1 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  set_tests_properties(shard${shard} PROPERTIES TIMEOUT 1800
    ENVIRONMENT "GTEST_TOTAL_SHARDS=${shards};GTEST_SHARD_INDEX=${shard}")
endforeach()
