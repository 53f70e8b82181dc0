# Each file of script/commands/ is a group of commands, which the interpreter finds by its name.
file(GLOB scriptGroups CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src/script/commands src/script/commands/*.cpp)
list(TRANSFORM scriptGroups REPLACE "(.+)\\.cpp" "GROUP(\\1)")
list(JOIN scriptGroups "\n" scriptGroups)
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/generated/ScriptGroups.inc CONTENT "${scriptGroups}\n")
