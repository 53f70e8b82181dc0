# Message tables: src/partner/LocalIndexRaw.fbs becomes "partner/LocalIndexRaw_generated.h".
find_program(FLATC flatc REQUIRED)
file(GLOB_RECURSE schemas CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src src/*.fbs)
foreach(schema ${schemas})
  get_filename_component(folder ${schema} DIRECTORY)
  get_filename_component(name ${schema} NAME_WE)
  set(header ${CMAKE_BINARY_DIR}/generated/${folder}/${name}_generated.h)
  add_custom_command(VERBATIM OUTPUT ${header} DEPENDS ${CMAKE_SOURCE_DIR}/src/${schema}
    COMMAND ${FLATC} --cpp --scoped-enums --gen-object-api --no-warnings -I ${CMAKE_SOURCE_DIR}/src -o ${CMAKE_BINARY_DIR}/generated/${folder} ${CMAKE_SOURCE_DIR}/src/${schema})
  target_sources(game PRIVATE ${header})
endforeach()
target_include_directories(game PUBLIC ${CMAKE_BINARY_DIR}/generated)
