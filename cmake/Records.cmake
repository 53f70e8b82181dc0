# The tables of master data are made out of the marks in their records' headers.
file(GLOB recordHeaders CONFIGURE_DEPENDS src/masterdata/*.h src/framework/DefineTypes.h)
set(generated ${CMAKE_BINARY_DIR}/generated)
set(recordTables ${generated}/RecordTables.cpp)
foreach(name DataTypes.inc Lookups.inc RecordNames.h RecordTables.h Sayable.inc)
  list(APPEND recordTables ${generated}/masterdata/${name})
endforeach()
file(MAKE_DIRECTORY ${generated})
add_custom_command(VERBATIM OUTPUT ${recordTables}
  COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/columns.py ${generated} ${recordHeaders}
  DEPENDS tools/columns.py ${recordHeaders} COMMENT "Tables of master data")
target_sources(game PRIVATE ${recordTables})
