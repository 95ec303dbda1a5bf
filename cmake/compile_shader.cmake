# cmake -DENTRY=name -DSTAGE=vert|frag|comp -DSIMPLE=ON|OFF -DSOURCE=programs.hlsl -DBINDINGS=gpu_bindings.h
#   -DOUTPUT=file -P compile_shader.cmake
set(defines -DPROGRAM_${ENTRY}=1)
if(STAGE STREQUAL "comp")
  list(APPEND defines -DKELVA_COMPUTE=1)
endif()
if(SIMPLE)
  list(APPEND defines -DSIMPLE_PICTURE=1)
endif()
function(run)
  execute_process(COMMAND ${ARGV} RESULT_VARIABLE result OUTPUT_VARIABLE text ERROR_VARIABLE text)
  if(result)
    message(FATAL_ERROR "${ENTRY}: ${text}")
  endif()
endfunction()

# The shifts put all registers into the one table of slots.
file(READ ${BINDINGS} bindings)
set(shifts)
function(shift register slots)
  if(NOT bindings MATCHES "${slots}Binding = ([0-9]+);")
    message(FATAL_ERROR "${BINDINGS} has no ${slots}Binding.")
  endif()
  set(shifts ${shifts} --shift-${register}-binding ${CMAKE_MATCH_1} PARENT_SCOPE)
endfunction()
shift(cbuffer Constant)
shift(sampler Sampler)
shift(texture Texture)
shift(image Written)
shift(ssbo Written)

run(glslangValidator -D -V --target-env vulkan1.1 --hlsl-offsets --auto-map-locations ${shifts}
  --depfile ${OUTPUT}.d ${defines} -S ${STAGE} -e ${ENTRY} --source-entrypoint ${ENTRY} -o ${OUTPUT} ${SOURCE})

# A pass that draws where the depth is equal needs the same positions from two programs, to the last bit.
if(STAGE STREQUAL "vert")
  run(spirv-dis --raw-id -o ${OUTPUT}.txt ${OUTPUT})
  file(READ ${OUTPUT}.txt text)
  string(REGEX REPLACE "(OpDecorate %[0-9]+) BuiltIn Position\n" "\\1 BuiltIn Position\n\\1 Invariant\n"
    text "${text}")
  file(WRITE ${OUTPUT}.txt "${text}")
  run(spirv-as --preserve-numeric-ids --target-env spv1.3 -o ${OUTPUT} ${OUTPUT}.txt)
  file(REMOVE ${OUTPUT}.txt)
endif()
run(spirv-val --target-env vulkan1.1 ${OUTPUT})
