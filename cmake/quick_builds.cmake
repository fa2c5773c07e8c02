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
# work trees. The rooms from the controller upwards, and the tests that play the game, reuse these two.
set(usual_headers <algorithm> <array> <atomic> <cmath> <deque> <functional> <map> <memory> <mutex> <optional> <set>
  <span> <string> <string_view> <unordered_map> <variant> <vector>)
file(CONFIGURE OUTPUT nothing.cpp CONTENT "")
add_library(headers_of_rooms OBJECT ${PROJECT_BINARY_DIR}/nothing.cpp)
target_precompile_headers(headers_of_rooms PRIVATE ${usual_headers})
target_compile_options(headers_of_rooms PRIVATE -pthread)

find_package(GTest REQUIRED)
add_executable(headers_of_tests ${PROJECT_BINARY_DIR}/nothing.cpp)
target_precompile_headers(headers_of_tests PRIVATE ${usual_headers} <chrono> <filesystem> <thread> <gmock/gmock.h>)
target_compile_options(headers_of_tests PRIVATE -pthread)
target_link_libraries(headers_of_tests PRIVATE GTest::gmock GTest::gtest_main)
