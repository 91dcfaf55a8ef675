# How a room becomes a library, a component or a program, and a test file a test.

# What ./run builds: the programs, the libraries that they load, and the install folder's files.
add_custom_target(programs)

# What most files include is compiled once, for all of them; not in CI, so that a missing include shows there.
if(NOT DEFINED ENV{CI})
  # They serve only who is compiled alike. On Debian 13 programs have -fPIE, and some targets GLib's -pthread.
  add_compile_options(-fPIC ${GSF_CFLAGS_OTHER})
  file(GENERATE OUTPUT ${CMAKE_BINARY_DIR}/headers.cpp CONTENT "")
  add_library(headers OBJECT ${CMAKE_BINARY_DIR}/headers.cpp)
  set_target_properties(headers PROPERTIES AUTOMOC OFF)
  target_link_libraries(headers PRIVATE Qt6::Widgets)
  target_precompile_headers(headers PRIVATE
    <algorithm> <functional> <memory> <optional> <QApplication> <QComboBox> <QDialog> <QDir> <QFileInfo> <QHash>
    <QLabel> <QLineEdit> <QMouseEvent> <QPainter> <QPushButton> <QRegularExpression> <QTimer> <QVBoxLayout>)
endif()
function(lx_precompiled name)
  if(TARGET headers)
    target_precompile_headers(${name} REUSE_FROM headers)
  endif()
endfunction()

# Every source of the room's folder belongs to it, and every source of the inner rooms that are named.
function(lx_sources out)
  set(patterns)
  foreach(folder . ${ARGN})
    foreach(ending cpp h qrc)
      list(APPEND patterns ${CMAKE_CURRENT_SOURCE_DIR}/${folder}/*.${ending})
    endforeach()
  endforeach()
  file(GLOB sources CONFIGURE_DEPENDS ${patterns})
  set(${out} ${sources} PARENT_SCOPE)

  # The moc step of CMake 3.25 doesn't notice a new header by itself: run it again when the list has changed.
  set(list ${CMAKE_CURRENT_BINARY_DIR}/sources.txt)
  if(EXISTS ${list})
    file(READ ${list} before)
  endif()
  if(NOT "${before}" STREQUAL "${sources}")
    file(GLOB stamps ${CMAKE_CURRENT_BINARY_DIR}/*_autogen/timestamp)
    if(stamps)
      file(REMOVE ${stamps})
    endif()
    file(WRITE ${list} "${sources}")
  endif()
endfunction()

# lx_library(name SHARED|STATIC libs... [ROOMS folders...]): code that other rooms link.
function(lx_library name kind)
  cmake_parse_arguments(PARSE_ARGV 2 its "" "" ROOMS)
  lx_sources(sources ${its_ROOMS})
  add_library(${name} ${kind} ${sources})
  set_target_properties(${name} PROPERTIES AUTORCC ON LINKER_LANGUAGE CXX)
  target_include_directories(${name} PUBLIC ${CMAKE_CURRENT_SOURCE_DIR})
  foreach(room ${its_ROOMS})
    target_include_directories(${name} PUBLIC ${CMAKE_CURRENT_SOURCE_DIR}/${room})
  endforeach()
  target_link_libraries(${name} PUBLIC ${its_UNPARSED_ARGUMENTS})
  lx_precompiled(${name})
endfunction()

# lx_component(name libs...): a library whose objects are created by ProgID. Its file carries the
# component's own name, without "lib", and shows nothing but its entry point.
function(lx_component name)
  lx_sources(sources)
  add_library(${name} MODULE ${sources})
  set_target_properties(${name} PROPERTIES PREFIX "" AUTORCC ON CXX_VISIBILITY_PRESET hidden
                        VISIBILITY_INLINES_HIDDEN ON)
  target_include_directories(${name} PRIVATE ${CMAKE_CURRENT_SOURCE_DIR})
  target_link_libraries(${name} PRIVATE ${ARGN})
  lx_precompiled(${name})
  add_dependencies(programs ${name})
  set_property(GLOBAL APPEND PROPERTY lx_components ${name})
endfunction()

# lx_program(name source libs...): a program, started with ./run NAME.
function(lx_program name source)
  add_executable(${name} ${source})
  target_link_libraries(${name} PRIVATE ${ARGN})
  # Unpacked from a medium it finds the system's libraries beside itself, and so do those libraries.
  target_link_options(${name} PRIVATE LINKER:--disable-new-dtags)
  add_dependencies(programs ${name})
endfunction()

# lx_tests(libs...): every tst_*.cpp of the folder is a test program of its own.
function(lx_tests)
  file(GLOB tests CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/tst_*.cpp)
  foreach(source ${tests})
    get_filename_component(name ${source} NAME_WE)
    string(REPLACE "tst_" "" name ${name})
    # One run of moc on the one source is all that a test needs; CMake's own moc step costs far more.
    set(moc ${CMAKE_CURRENT_BINARY_DIR}/tst_${name}.moc)
    add_custom_command(OUTPUT ${moc} COMMAND Qt6::moc ${source} -o ${moc} DEPENDS ${source} VERBATIM)
    add_executable(tst_${name} ${source} ${moc})
    set_target_properties(tst_${name} PROPERTIES AUTOMOC OFF)
    target_include_directories(tst_${name} PRIVATE ${CMAKE_CURRENT_BINARY_DIR})
    target_link_libraries(tst_${name} PRIVATE ${ARGN} testsupport privatehome Qt6::Test)
    lx_precompiled(tst_${name})
    add_test(NAME ${name} COMMAND tst_${name})
    # A function that waits for a window which nobody answers ends before its program does, and so has a name.
    set_tests_properties(${name} PROPERTIES TIMEOUT 300 ENVIRONMENT QTEST_FUNCTION_TIMEOUT=120000)
  endforeach()
endfunction()
