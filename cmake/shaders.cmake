# kelva_shaders(LIBRARY TABLE FOLDER): compiles every program that TABLE lists (rows of render/programs.cpp)
# from FOLDER/programs.hlsl and embeds it as "SC_" and its name in capitals. Pixel programs have a second form for
# simple pictures, "SIMPLE_" and the name.
function(kelva_shaders library table folder)
  set(bindings ${PROJECT_SOURCE_DIR}/src/platform/gpu_bindings.h)
  file(MAKE_DIRECTORY ${CMAKE_CURRENT_BINARY_DIR}/shaders)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${table})
  file(STRINGS ${table} rows REGEX "&Programs::[A-Za-z]+, +\"")
  foreach(row IN LISTS rows)
    string(REGEX MATCH "\"([A-Za-z]+)\", +ProgramStage::([A-Za-z]+)" found "${row}")
    set(entry ${CMAKE_MATCH_1})
    string(REPLACE "Vertex" "vert" stage "${CMAKE_MATCH_2}")
    string(REPLACE "Pixel" "frag" stage "${stage}")
    string(REPLACE "Compute" "comp" stage "${stage}")
    set(forms SC)
    if(stage STREQUAL "frag")
      list(APPEND forms SIMPLE)
    endif()
    foreach(form IN LISTS forms)
      string(TOUPPER "${form}_${entry}" name)
      set(output ${CMAKE_CURRENT_BINARY_DIR}/shaders/${name}.spv)
      string(COMPARE EQUAL ${form} SIMPLE simple)
      add_custom_command(OUTPUT ${output}
        COMMAND ${CMAKE_COMMAND} -DENTRY=${entry} -DSTAGE=${stage} -DSIMPLE=${simple} -DSOURCE=${folder}/programs.hlsl
          -DBINDINGS=${bindings} -DOUTPUT=${output} -P ${PROJECT_SOURCE_DIR}/cmake/compile_shader.cmake
        DEPENDS ${folder}/programs.hlsl ${bindings} ${PROJECT_SOURCE_DIR}/cmake/compile_shader.cmake
        DEPFILE ${output}.d
        COMMENT "Compiling shader ${name}" VERBATIM)
      kelva_embed(${library} ${name} ${output})
    endforeach()
  endforeach()
endfunction()
