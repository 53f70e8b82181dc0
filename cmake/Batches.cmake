# add_sources(TARGET ROOT file ...): adds them in batches, or one by one. ROOT is the folder from which they include.
set(batchSize 75000)  # bytes; some twelve files
function(add_sources target root)
  if(NOT GAME_BATCHES)
    target_sources(${target} PRIVATE ${ARGN})
    return()
  endif()
  set(bytes 0)
  set(list "")
  foreach(file ${ARGN})
    file(SIZE ${file} size)
    math(EXPR bytes "${bytes} + ${size}")
    file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR}/${root} ${file})
    string(APPEND list "${path}\n")
  endforeach()
  set(folder ${CMAKE_BINARY_DIR}/batches)
  file(CONFIGURE OUTPUT ${folder}/${target}.list CONTENT "${list}")
  math(EXPR last "${bytes} / ${batchSize} + 4")  # some more, for files that fit nowhere else
  set(batches)
  foreach(number RANGE ${last})
    list(APPEND batches ${folder}/${target}_${number}.cpp)
  endforeach()
  math(EXPR count "${last} + 1")
  add_custom_command(OUTPUT ${batches}
    COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/batches.py ${folder} ${target} ${count} ${CMAKE_SOURCE_DIR}/${root} < ${folder}/${target}.list
    DEPENDS tools/batches.py ${folder}/${target}.list ${ARGN} COMMENT "Batches of ${target}")
  target_sources(${target} PRIVATE ${batches})
  target_compile_options(${target} PRIVATE -Wno-subobject-linkage)  # a nameless namespace of an included file is still its own
  target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR}/${root})
endfunction()
