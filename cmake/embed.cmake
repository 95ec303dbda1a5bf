# kelva_embed(LIBRARY NAME FILE): FILE travels inside every program that links LIBRARY, and
# embeddedData("NAME") finds it there. FILE may be the output of a custom command of the same folder.
function(kelva_embed library name file)
  set(source ${CMAKE_CURRENT_BINARY_DIR}/embedded/${name}.cpp)
  configure_file(${PROJECT_SOURCE_DIR}/cmake/embedded.cpp.in ${source} @ONLY)
  set_source_files_properties(${source} PROPERTIES OBJECT_DEPENDS ${file})
  if(NOT TARGET ${library}_data)
    add_library(${library}_data OBJECT)
    target_link_libraries(${library} PUBLIC $<TARGET_OBJECTS:${library}_data>)
  endif()
  target_sources(${library}_data PRIVATE ${source} ${file})
endfunction()
