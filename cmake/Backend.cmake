# The backend's calls are made out of the declarations of its services, the column lists of its tables out of their rows.
set(backendCalls ${CMAKE_BINARY_DIR}/generated/BackendCalls.cpp)
add_custom_command(OUTPUT ${backendCalls}
  COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/services.py ${backendCalls} ${CMAKE_SOURCE_DIR}/src/backend/sdk/Services.h
  DEPENDS tools/services.py src/backend/sdk/Services.h COMMENT "Calls of the backend")
set(tableHeaders ${CMAKE_SOURCE_DIR}/src/repository/PlayerTables.h ${CMAKE_SOURCE_DIR}/src/repository/MasterTables.h)
set(backendColumns ${CMAKE_BINARY_DIR}/generated/BackendColumns.cpp)
add_custom_command(OUTPUT ${backendColumns}
  COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/rows.py ${backendColumns} ${tableHeaders}
  DEPENDS tools/rows.py ${tableHeaders} COMMENT "Column lists of the backend's tables")
target_sources(game PRIVATE ${backendCalls} ${backendColumns})
