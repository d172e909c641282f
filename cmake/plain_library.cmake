# plain_library(zip zip.h) makes the target `zip` of a C library that not every system ships with
# files for CMake.
function(plain_library name header)
  find_path(${name}_HEADERS ${header} REQUIRED)
  find_library(${name}_FILE ${name} REQUIRED)
  add_library(${name} UNKNOWN IMPORTED GLOBAL)
  set_target_properties(${name} PROPERTIES
    IMPORTED_LOCATION ${${name}_FILE} INTERFACE_INCLUDE_DIRECTORIES ${${name}_HEADERS})
endfunction()
