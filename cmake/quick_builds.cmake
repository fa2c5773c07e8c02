# ccache and mold, where they are installed, and precompiled headers.
find_program(CCACHE ccache)
if(CCACHE)
  # Paths count from the project's top folder, so that all work trees share what one of them has compiled.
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

# Reading the libraries' headers is 40 % of compiling a screen. Our own are not precompiled: their paths differ between
# work trees. The modules from the controller upwards, and the tests that play the game, reuse these two.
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
