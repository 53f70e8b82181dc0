# The column lists of the master-data records are made out of the marks in their headers.
file(GLOB recordHeaders CONFIGURE_DEPENDS src/masterdata/*.h)
set(recordColumns ${CMAKE_BINARY_DIR}/generated/RecordColumns.cpp)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/generated)
add_custom_command(OUTPUT ${recordColumns}
  COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/columns.py ${recordColumns} ${recordHeaders}
  DEPENDS tools/columns.py ${recordHeaders} COMMENT "Column lists of the master-data records")
target_sources(game PRIVATE ${recordColumns})
