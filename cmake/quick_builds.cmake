# Makes builds faster: uses ccache and mold if they are installed, and precompiles the headers of the libraries.
find_program(CCACHE ccache)
if(CCACHE)
  # ccache sees paths relative to the project's top folder, so that all work trees share their compiled files.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1
    CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_INODECACHE=1 ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
  include(CheckLinkerFlag)
  check_linker_flag(CXX -fuse-ld=mold COMPILER_KNOWS_MOLD)
  if(COMPILER_KNOWS_MOLD)
    add_link_options(-fuse-ld=mold)
  endif()
endif()

# Reading the headers of the libraries takes 40 % of the time to compile a screen, so these two targets precompile them:
# one for the controller and the modules above it, the other for the tests that play the game. The project's own headers
# are not included, since their paths differ between work trees and ccache could not share the result.
set(common_headers <algorithm> <array> <atomic> <cmath> <deque> <functional> <map> <memory> <mutex> <optional> <set>
  <span> <string> <string_view> <unordered_map> <variant> <vector>)
file(CONFIGURE OUTPUT empty.cpp CONTENT "")
add_library(module_precompiled_headers OBJECT ${PROJECT_BINARY_DIR}/empty.cpp)
target_precompile_headers(module_precompiled_headers PRIVATE ${common_headers})
target_compile_options(module_precompiled_headers PRIVATE -pthread)

find_package(GTest REQUIRED)
add_executable(test_precompiled_headers ${PROJECT_BINARY_DIR}/empty.cpp)
target_precompile_headers(test_precompiled_headers PRIVATE ${common_headers} <chrono> <filesystem> <thread>
  <gmock/gmock.h>)
target_compile_options(test_precompiled_headers PRIVATE -pthread)
target_link_libraries(test_precompiled_headers PRIVATE GTest::gmock GTest::gtest_main)
