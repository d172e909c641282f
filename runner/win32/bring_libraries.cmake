# Copies into FOLDER, from PLACES or PATH, the libraries that what lies in it needs. Windows has its
# own, but not always those of the compiler.
file(GLOB of_compiler ${FOLDER}/msvcp*.dll ${FOLDER}/vcruntime*.dll)
if(of_compiler)  # Brought before, they would be found here and in Windows' folder: an error.
  file(REMOVE ${of_compiler})
endif()
cmake_path(CONVERT "$ENV{PATH}" TO_CMAKE_PATH_LIST path)
file(GLOB_RECURSE modules ${FOLDER}/*.dll ${FOLDER}/*.so)
file(GLOB programs ${FOLDER}/*.exe)
file(GET_RUNTIME_DEPENDENCIES EXECUTABLES ${programs} MODULES ${modules}
     DIRECTORIES ${FOLDER} ${PLACES} ${path}
     PRE_EXCLUDE_REGEXES "^api-ms-" "^ext-ms-"
     POST_INCLUDE_REGEXES "/(msvcp|vcruntime)[^/]*$"
     # Windows names its own folder with backslashes, in small or in large letters.
     POST_EXCLUDE_REGEXES "[/\\\\][Ss][Yy][Ss][Tt][Ee][Mm]32/"
     RESOLVED_DEPENDENCIES_VAR found UNRESOLVED_DEPENDENCIES_VAR of_windows)
file(COPY ${found} DESTINATION ${FOLDER})
