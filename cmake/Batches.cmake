# add_sources(TARGET ROOT file ...): adds them in batches, or one by one. ROOT is the folder from which they include.
file(GLOB keptBatches CONFIGURE_DEPENDS cmake/Batches.txt)
function(add_sources target root)
  if(NOT GAME_BATCHES)
    target_sources(${target} PRIVATE ${ARGN})
    return()
  endif()
  set(root ${CMAKE_SOURCE_DIR}/${root})
  set(folder ${CMAKE_BINARY_DIR}/batches)
  string(REPLACE "${root}/" "" paths "${ARGN}")
  string(REPLACE ";" "\n" paths "${paths}")
  file(CONFIGURE OUTPUT ${folder}/${target}.list CONTENT "${paths}\n")
  list(LENGTH ARGN count)
  math(EXPR last "${count} / 10 + 4")  # ten files each, and room for those that fit nowhere else
  set(batches)
  foreach(number RANGE ${last})
    list(APPEND batches ${folder}/${target}_${number}.cpp)
  endforeach()
  add_custom_command(VERBATIM OUTPUT ${batches}
    COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/batches.py ${folder} ${target} ${last} ${root} ${keptBatches}
    DEPENDS tools/batches.py ${folder}/${target}.list ${keptBatches} ${ARGN} COMMENT "Batches of ${target}")
  target_sources(${target} PRIVATE ${batches})
  set_property(TARGET ${target} PROPERTY CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/tools/compile.sh ${root} ${CMAKE_CXX_COMPILER_LAUNCHER})
  target_compile_options(${target} PRIVATE -Wno-subobject-linkage)  # a nameless namespace of an included file is still its own
  target_include_directories(${target} PRIVATE ${root})
endfunction()
