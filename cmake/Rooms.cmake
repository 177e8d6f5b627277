# A folder is a room: one library a folder, which sees only the rooms it names.
#
#   room(engine/scene USES engine/log engine/math LIBRARIES fmt::fmt)
#
# makes the library engine_scene from src/engine/scene/*.cpp. Code includes headers by their path below src/
# ("engine/scene/SceneObject.h"). Each room's headers are reached through a folder of its own that holds only a
# link to it, so including a room that is not among USES (or what those use) does not compile.
# FOLDERS sort the files of a room; they are no rooms themselves.
# WITH names folders beside it whose classes must know each other and those in it: together they are one room.
# PRIVATE_LIBRARIES are seen by the room's own sources alone: that is where third-party libraries belong.

function(room path)
  cmake_parse_arguments(ROOM "" "" "FOLDERS;WITH;USES;LIBRARIES;PRIVATE_LIBRARIES" ${ARGN})
  string(REPLACE "/" "_" target ${path})
  set(view ${CMAKE_BINARY_DIR}/rooms/${target})

  get_filename_component(parent ${path} DIRECTORY)
  file(MAKE_DIRECTORY ${view}/${parent})
  list(TRANSFORM ROOM_WITH PREPEND ${parent}/)
  set(patterns)
  foreach(folder ${path} ${ROOM_WITH})
    if(NOT EXISTS ${view}/${folder})
      file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${folder} ${view}/${folder} SYMBOLIC)
    endif()
    list(APPEND patterns ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
  endforeach()
  foreach(folder ${ROOM_FOLDERS})
    list(APPEND patterns ${CMAKE_SOURCE_DIR}/src/${path}/${folder}/*.cpp)
  endforeach()
  file(GLOB sources CONFIGURE_DEPENDS ${patterns})
  list(TRANSFORM ROOM_USES REPLACE "/" "_")
  if(sources)
    add_library(${target} STATIC ${sources})
    set(seen PUBLIC)
    target_link_libraries(${target} PRIVATE ${ROOM_PRIVATE_LIBRARIES})
  else()
    add_library(${target} INTERFACE)
    set(seen INTERFACE)
  endif()
  target_include_directories(${target} ${seen} ${view})
  target_link_libraries(${target} ${seen} ${ROOM_USES} ${ROOM_LIBRARIES})
endfunction()

# The tests of a room: tests/<path>/*.cpp become one program, test_<path>. CONTENT: they play with the game's own.
function(room_tests path)
  cmake_parse_arguments(TESTS "CONTENT" "" "USES" ${ARGN})
  string(REPLACE "/" "_" target ${path})
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${path}/*.cpp)
  if(NOT sources)
    return()
  endif()
  list(TRANSFORM TESTS_USES REPLACE "/" "_")
  add_executable(test_${target} ${sources})
  target_include_directories(test_${target} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
  target_compile_definitions(test_${target} PRIVATE
    CONTENT_DIR="${CMAKE_BINARY_DIR}/content" SOURCE_DIR="${CMAKE_SOURCE_DIR}")
  target_link_libraries(test_${target} PRIVATE ${TESTS_USES} GTest::gmock GTest::gtest_main)
  if(TESTS_CONTENT)
    add_dependencies(test_${target} baked_content)
  endif()
  add_test(NAME ${path} COMMAND test_${target} WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
endfunction()
