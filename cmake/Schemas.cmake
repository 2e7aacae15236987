# FlatBuffers: a header for each schema.
find_program(FLATC flatc REQUIRED)

# add_schemas(target folder/Name.fbs ...)
#
# The target and those that use it can include "folder/Name_generated.h". The game's content determines the names of fields,
# so flatc's warnings about them are disabled.
function(add_schemas target)
  if(NOT ARGN)
    return()
  endif()
  foreach(schema ${ARGN})
    file(RELATIVE_PATH path ${PROJECT_SOURCE_DIR} ${schema})
    get_filename_component(folder ${PROJECT_BINARY_DIR}/schemas/${path} DIRECTORY)
    get_filename_component(name ${path} NAME_WE)
    set(header ${folder}/${name}_generated.h)
    add_custom_command(OUTPUT ${header} DEPENDS ${schema} VERBATIM
                       COMMAND ${FLATC} --cpp --cpp-std c++17 --scoped-enums --no-warnings -o ${folder} ${schema})
    list(APPEND headers ${header})
  endforeach()
  add_custom_target(${target}_schemas DEPENDS ${headers})  # a target of its own, since the headers would have to wait for the libraries otherwise
  add_dependencies(${target} ${target}_schemas)
  target_include_directories(${target} SYSTEM PUBLIC ${PROJECT_BINARY_DIR}/schemas)
endfunction()
