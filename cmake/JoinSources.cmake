# Compiles the sources of a target several at once, up to some twenty of the same folder each. Which of them go together
# follows from their names, so that a new file changes one batch and not all behind it.
#
# Unnamed namespaces of one batch are one: two helpers of the same name in them clash.
function(join_sources target)
  if(NOT KELVARY_JOIN_SOURCES)
    return()
  endif()
  set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
  target_compile_options(${target} PRIVATE -Wno-subobject-linkage)  # meant for headers, which these seem to be
  get_target_property(sources ${target} SOURCES)
  foreach(source ${sources})
    cmake_path(GET source PARENT_PATH folder)
    string(MAKE_C_IDENTIFIER "${folder}" folder)
    math(EXPR in_${folder} "${in_${folder}} + 1")
  endforeach()
  foreach(source ${sources})
    cmake_path(GET source PARENT_PATH folder)
    cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR} OUTPUT_VARIABLE short)
    string(MAKE_C_IDENTIFIER "${folder}" folder)
    set(batches 1)
    set(held 20)  # at most, on average
    while(in_${folder} GREATER held)
      math(EXPR batches "${batches} * 2")
      math(EXPR held "${held} * 2")
    endwhile()
    cmake_path(GET source STEM name)
    string(MD5 number "${name}")
    string(SUBSTRING "${number}" 0 6 number)
    math(EXPR number "0x${number} % ${batches}")
    string(MAKE_C_IDENTIFIER "${short}" short)
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${short}_${number})
  endforeach()
endfunction()
