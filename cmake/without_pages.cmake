# The application's own code, built for Windows on Debian: `./test --windows-app`. Qt's base, SQLite
# and libzip come from Debian's sources, which lack Qt Quick. What is missing compiles against the
# headers that Debian has for itself, but can't be linked: only tests that show no page run.
find_package(Qt6 6.4 REQUIRED COMPONENTS Core Gui Network Concurrent Test)
find_package(ZLIB REQUIRED)

# Programs and Qt share the compiler's own libraries, or neither could catch what the other throws.
set(CMAKE_EXE_LINKER_FLAGS "")

set(sources ${CMAKE_BINARY_DIR}/libraries)
add_library(sqlite3 STATIC ${sources}/sqlite3/sqlite3.c)
target_include_directories(sqlite3 INTERFACE ${sources}/sqlite3)
add_library(SQLite::SQLite3 ALIAS sqlite3)
foreach(option BUILD_SHARED_LIBS BUILD_TOOLS BUILD_REGRESS BUILD_EXAMPLES BUILD_DOC
               ENABLE_BZIP2 ENABLE_LZMA ENABLE_OPENSSL ENABLE_GNUTLS)
  set(${option} OFF CACHE BOOL "")
endforeach()
add_subdirectory(${sources}/libzip ${CMAKE_BINARY_DIR}/libzip)
foreach(library sqlite3 zip)
  target_compile_options(${library} PRIVATE -w)  # Their warnings are not ours.
endforeach()

# Single files and folders, never the one that holds them: the rest is for Linux.
find_program(QTPATHS qtpaths6 REQUIRED)
execute_process(COMMAND ${QTPATHS} --query QT_INSTALL_HEADERS COMMAND_ERROR_IS_FATAL ANY
                OUTPUT_VARIABLE qt_headers OUTPUT_STRIP_TRAILING_WHITESPACE)
set(headers ${CMAKE_BINARY_DIR}/headers)
file(MAKE_DIRECTORY ${headers})
function(only_headers target)
  cmake_parse_arguments(arg "" "" "FROM;FOLDERS;NEEDS" ${ARGN})
  foreach(source ${arg_FROM})
    get_filename_component(name ${source} NAME)
    file(CREATE_LINK ${source} ${headers}/${name} SYMBOLIC)
  endforeach()
  list(TRANSFORM arg_FOLDERS PREPEND ${headers}/)
  add_library(${target} INTERFACE IMPORTED GLOBAL)
  target_include_directories(${target} INTERFACE ${headers} ${arg_FOLDERS})
  target_link_libraries(${target} INTERFACE ${arg_NEEDS})
endfunction()
function(only_qt_headers module)
  only_headers(Qt6::${module} FROM ${qt_headers}/Qt${module} FOLDERS Qt${module} NEEDS ${ARGN})
endfunction()

only_qt_headers(QmlIntegration)
only_qt_headers(QmlModels)
only_qt_headers(Qml Qt6::QmlIntegration Qt6::Network)
only_qt_headers(Quick Qt6::Qml Qt6::QmlModels Qt6::Gui)
only_qt_headers(QuickControls2 Qt6::Quick)
only_qt_headers(Bluetooth Qt6::Core)
only_qt_headers(Svg Qt6::Gui)
only_qt_headers(Widgets Qt6::Gui)
foreach(part Core Network)
  only_headers(QCoro6::${part} FROM /usr/include/qcoro6 FOLDERS qcoro6 qcoro6/qcoro qcoro6/QCoro)
endforeach()
only_headers(qrencode FROM /usr/include/qrencode.h)

# Takes those out of a list of tests' sources that include one of these.
set(WITHOUT_PAGES ON)
set(pages_and_linux
  "Q(Quick|Qml)|app_in_window|app_view|aurora|gallery_view|fake_bluez|qr_code|sys/|vantrel\\.h")
function(leave_out_pages sources)
  set(kept)
  foreach(source ${${sources}})
    file(STRINGS ${source} found LIMIT_COUNT 1 REGEX "#include .(${pages_and_linux})")
    if(NOT found)
      list(APPEND kept ${source})
    endif()
  endforeach()
  set(${sources} ${kept} PARENT_SCOPE)
endfunction()

# What Qt Quick adds to CMake. Of a module only its pictures and the like are of use here.
function(qt_add_qml_module name)
  cmake_parse_arguments(arg "" "RESOURCE_PREFIX" "RESOURCES" ${ARGN})
  qt_add_resources(${name} module PREFIX ${arg_RESOURCE_PREFIX}/Vantrel FILES ${arg_RESOURCES})
  add_library(${name}plugin INTERFACE)
endfunction()
function(qt_add_shaders)
endfunction()
function(qt_extract_metatypes)
endfunction()
