# add_include_folder(NAME RESULT)
#
# Creates an include folder that contains only a link to the current folder, called NAME. Sets RESULT to its path.
function(add_include_folder name result)
  set(include_dir ${PROJECT_BINARY_DIR}/include/${name})
  file(MAKE_DIRECTORY ${include_dir})
  file(CREATE_LINK ${CMAKE_CURRENT_SOURCE_DIR} ${include_dir}/${name} SYMBOLIC)
  set(${result} ${include_dir} PARENT_SCOPE)
endfunction()

# add_module(NAME USES modules... LIBRARIES libs...)
#
# Adds the static library NAME with all source files of the current folder. Its headers are included as "NAME/file.h".
# That only compiles in modules that list NAME under USES, because each module has a separate include folder. USES can
# only list modules that were added before, so no module can include headers from a higher one.
function(add_module name)
  cmake_parse_arguments(ARG "" "" "USES;LIBRARIES" ${ARGN})
  foreach(module IN LISTS ARG_USES)
    if(NOT TARGET ${module})
      message(FATAL_ERROR "The module ${name} cannot use ${module}, which is not a lower module. See CMakeLists.txt.")
    endif()
  endforeach()
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
  add_include_folder(${name} include_dir)

  if(sources)
    add_library(${name} STATIC ${sources})
    if("${name};${ARG_USES}" MATCHES controller)
      target_precompile_headers(${name} REUSE_FROM module_precompiled_headers)
    endif()
    set(scope PUBLIC)
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${name} ${scope} ${include_dir})
  target_link_libraries(${name} ${scope} ${ARG_USES} ${ARG_LIBRARIES})
  set_property(GLOBAL APPEND PROPERTY modules ${name})
endfunction()

# add_combined_library(NAME)
#
# Adds the shared library NAME with the complete code of all modules. The linker must not leave out unused functions,
# because Java looks up the native methods by name. A program that links NAME can include the headers of all modules
# without linking their code again.
function(add_combined_library name)
  get_property(modules GLOBAL PROPERTY modules)
  add_library(${name} SHARED)
  set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
  foreach(module IN LISTS modules)
    get_target_property(type ${module} TYPE)
    if(type STREQUAL STATIC_LIBRARY)
      target_sources(${name} PRIVATE $<TARGET_OBJECTS:${module}>)
    endif()
    target_include_directories(${name} INTERFACE $<TARGET_PROPERTY:${module},INTERFACE_INCLUDE_DIRECTORIES>)
  endforeach()
  target_link_libraries(${name} PRIVATE ${modules})
endfunction()

# module_tests(NAME USES targets... [ONE_PROCESS])
#
# Adds the test program NAME_tests with the source files of the current folder. Its CTest label is NAME.
# ONE_PROCESS makes the whole program one CTest case, for tests whose environment starts slowly.
#
# Tests that use java_device or device_world always run as one case. They are skipped under the thread sanitizer, which
# the Java VM does not support. They link the complete game, so they are kept apart from the other tests of their
# module: in the folder device/, as NAME_device.
function(module_tests name)
  cmake_parse_arguments(ARG "ONE_PROCESS" "" "USES" ${ARGN})
  if(ARG_USES MATCHES "java_device|device_world")
    if(SANITIZE MATCHES thread)
      return()
    endif()
    set(ARG_ONE_PROCESS ON)
  endif()
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  add_executable(${name}_tests ${sources} ${PROJECT_SOURCE_DIR}/tests/defaults.cpp)
  target_link_libraries(${name}_tests PRIVATE ${ARG_USES} GTest::gmock GTest::gtest GTest::gtest_main)
  target_include_directories(${name}_tests PRIVATE ${PROJECT_SOURCE_DIR}/tests)
  set_target_properties(${name}_tests PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR})  # where the assets are
  if(ARG_USES MATCHES _world)
    target_precompile_headers(${name}_tests REUSE_FROM test_precompiled_headers)
    target_compile_options(${name}_tests PRIVATE -pthread)
  endif()
  add_dependencies(${name}_tests art page_renderer)
  target_compile_definitions(${name}_tests PRIVATE TEST_DATA="${CMAKE_CURRENT_SOURCE_DIR}")
  # Tests that set no data folder must not use the real one of the person who runs them.
  set(test_environment QUIZ_DATA_FOLDER=${PROJECT_BINARY_DIR}/test_data)
  if(ARG_ONE_PROCESS)
    add_test(NAME ${name} COMMAND ${name}_tests)
    set_tests_properties(${name} PROPERTIES LABELS ${name} TIMEOUT 300 ENVIRONMENT ${test_environment})
  else()
    gtest_discover_tests(${name}_tests TEST_PREFIX ${name}. DISCOVERY_MODE PRE_TEST
      PROPERTIES LABELS ${name} TIMEOUT 300 ENVIRONMENT ${test_environment})
  endif()
endfunction()

# module_fuzz(MODULE NAME)
#
# Adds the fuzz test NAME_fuzz: fuzz/NAME.cpp passes random bytes to the module (LLVMFuzzerTestOneInput), and fuzz/NAME
# contains the corpus. The tests of the module run it with the corpus only. To search for new faults, install Debian's
# packages clang-16 and libclang-rt-16-dev, and run:
#   cmake --preset fuzz && cmake --build build/fuzz --target NAME_fuzz
#   mkdir -p build/found && build/fuzz/tests/MODULE/NAME_fuzz build/found tests/MODULE/fuzz/NAME -max_total_time=600
function(module_fuzz module name)
  add_executable(${name}_fuzz fuzz/${name}.cpp)
  target_link_libraries(${name}_fuzz PRIVATE ${module})
  if(SANITIZE MATCHES fuzzer)
    target_link_options(${name}_fuzz PRIVATE -fsanitize=fuzzer)
  else()
    target_sources(${name}_fuzz PRIVATE ${PROJECT_SOURCE_DIR}/tests/fuzz_replay.cpp)
    add_test(NAME ${module}.${name}_corpus COMMAND ${name}_fuzz ${CMAKE_CURRENT_SOURCE_DIR}/fuzz/${name})
    set_tests_properties(${module}.${name}_corpus PROPERTIES LABELS ${module} TIMEOUT 120)
    add_dependencies(${module}_tests ${name}_fuzz)
  endif()
endfunction()

# module_bench(NAME USES targets...)
#
# Adds the benchmark program NAME_bench with the source files of the current folder.
function(module_bench name)
  cmake_parse_arguments(ARG "" "" "USES" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  add_executable(${name}_bench ${sources})
  target_link_libraries(${name}_bench PRIVATE ${ARG_USES} bench_goals)
  add_dependencies(${name}_bench art page_renderer)
  set_target_properties(${name}_bench PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR})
endfunction()

# Adds all direct subfolders of the current folder that have a CMakeLists.txt.
function(add_all_subdirectories)
  file(GLOB lists CONFIGURE_DEPENDS */CMakeLists.txt)
  foreach(list IN LISTS lists)
    cmake_path(GET list PARENT_PATH folder)
    add_subdirectory(${folder})
  endforeach()
endfunction()
