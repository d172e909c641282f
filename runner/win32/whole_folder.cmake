# The program starts where it was built, and wherever somebody puts its folder: all that it needs lies
# beside it. First comes Qt with its plug-ins and QML, then every library that any of these needs.
if(CMAKE_HOST_WIN32)
  find_program(WINDEPLOYQT windeployqt HINTS ${Qt6_DIR}/../../../bin REQUIRED)
  # Without --qml it would look for pages only if the first file used Qt.
  set(bring_qt ${WINDEPLOYQT} --no-compiler-runtime --qml --qmldir ${PROJECT_SOURCE_DIR}/app
               $<TARGET_FILE:vantrel> $<TARGET_FILE:app>)
else()
  set(qt ${Qt6_DIR}/../../..)  # Built for this program, it has nothing else.
  file(GLOB qt_libraries ${qt}/bin/*.dll)
  set(bring_qt ${CMAKE_COMMAND} -E copy_directory ${qt}/plugins ${qt}/qml
               $<TARGET_FILE_DIR:vantrel>
       COMMAND ${CMAKE_COMMAND} -E copy ${qt_libraries} $<TARGET_FILE_DIR:vantrel>)
endif()
set(places ${CMAKE_PREFIX_PATH})
list(TRANSFORM places APPEND /bin)
list(APPEND places ${CMAKE_CXX_IMPLICIT_LINK_DIRECTORIES})
add_custom_command(TARGET vantrel POST_BUILD VERBATIM
  COMMAND ${bring_qt}
  COMMAND ${CMAKE_COMMAND} -D "FOLDER=$<TARGET_FILE_DIR:vantrel>" -D "PLACES=${places}"
          -D CMAKE_GET_RUNTIME_DEPENDENCIES_PLATFORM=windows+pe
          -D "CMAKE_OBJDUMP=${CMAKE_OBJDUMP}" -P ${CMAKE_CURRENT_LIST_DIR}/bring_libraries.cmake)
