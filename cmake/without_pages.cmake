# The application's own code, built for Windows on Debian: `./test --windows-app`. Qt's base comes
# from Debian's source, which has neither Qt Quick nor Bluetooth nor Svg. What needs those compiles
# against the headers that Debian has for itself. It can't be linked, so the pages stay out.
find_package(Qt6 6.4 REQUIRED COMPONENTS Core Gui Network Concurrent Test)
find_program(QTPATHS qtpaths6 REQUIRED)
execute_process(COMMAND ${QTPATHS} --query QT_INSTALL_HEADERS COMMAND_ERROR_IS_FATAL ANY
                OUTPUT_VARIABLE debian_headers OUTPUT_STRIP_TRAILING_WHITESPACE)

# Single folders, never the one that holds them: its QtCore is for Linux.
set(headers ${CMAKE_BINARY_DIR}/headers)
file(MAKE_DIRECTORY ${headers})
function(only_headers module)
  file(CREATE_LINK ${debian_headers}/Qt${module} ${headers}/Qt${module} SYMBOLIC)
  add_library(Qt6::${module} INTERFACE IMPORTED GLOBAL)
  target_include_directories(Qt6::${module} INTERFACE ${headers} ${headers}/Qt${module})
  target_link_libraries(Qt6::${module} INTERFACE ${ARGN})
endfunction()
only_headers(QmlIntegration)
only_headers(QmlModels)
only_headers(Qml Qt6::QmlIntegration Qt6::Network)
only_headers(Quick Qt6::Qml Qt6::QmlModels Qt6::Gui)
only_headers(QuickControls2 Qt6::Quick)
only_headers(Bluetooth Qt6::Core)
only_headers(Svg Qt6::Gui)
only_headers(Widgets Qt6::Gui)
file(CREATE_LINK /usr/include/qcoro6 ${headers}/qcoro6 SYMBOLIC)
foreach(part Core Network)
  add_library(QCoro6::${part} INTERFACE IMPORTED GLOBAL)
  target_include_directories(QCoro6::${part} INTERFACE ${headers}/qcoro6 ${headers}/qcoro6/qcoro
                                                       ${headers}/qcoro6/QCoro)
endforeach()

# What Qt Quick adds to CMake: here only pictures and the like are of use.
function(qt_add_qml_module name)
  cmake_parse_arguments(arg "" "RESOURCE_PREFIX" "RESOURCES" ${ARGN})
  qt_add_resources(${name} files_of_${name} PREFIX ${arg_RESOURCE_PREFIX}/Vantrel
                   FILES ${arg_RESOURCES})
  add_library(${name}plugin INTERFACE)
endfunction()
function(qt_add_shaders)
endfunction()
function(qt_extract_metatypes)
endfunction()

# Takes from a list of test files those that show a page or need something of Linux.
function(keep_tests_for_windows list)
  set(kept)
  foreach(file ${${list}})
    file(STRINGS ${file} other LIMIT_COUNT 1 REGEX
         "app_in_window\\.h|<Q(Quick|Qml|Svg|DBus)|<QTest>|fake_bluez\\.h|qr_code\\.h|<sys/|<unistd\\.h>")
    if(NOT other)
      list(APPEND kept ${file})
    endif()
  endforeach()
  set(${list} ${kept} PARENT_SCOPE)
endfunction()
