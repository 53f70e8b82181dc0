# The backend's calls are made out of the declarations of its services, the field lists of its records out of their members.
set(backendCalls ${CMAKE_BINARY_DIR}/generated/BackendCalls.cpp)
add_custom_command(VERBATIM OUTPUT ${backendCalls}
  COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/services.py ${backendCalls} ${CMAKE_SOURCE_DIR}/src/backend/sdk/Services.h
  DEPENDS tools/services.py src/backend/sdk/Services.h COMMENT "Calls of the backend")
set(recordHeaders repository/PlayerTables.h repository/SpareTables.h repository/MasterTables.h backend/data/Replies.h)
list(TRANSFORM recordHeaders PREPEND src/ OUTPUT_VARIABLE recordFiles)
set(backendRecords ${CMAKE_BINARY_DIR}/generated/BackendRecords.cpp)
add_custom_command(VERBATIM OUTPUT ${backendRecords}
  COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/rows.py ${backendRecords} ${CMAKE_SOURCE_DIR}/src ${recordHeaders}
  DEPENDS tools/rows.py ${recordFiles} COMMENT "Field lists of the backend's records")
target_sources(game PRIVATE ${backendCalls} ${backendRecords})
