# ccache and mold, where they are installed.
find_program(CCACHE ccache)
if(CCACHE)
  # Paths count from the project's top folder, so that all work trees share what one of them has compiled.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
  include(CheckLinkerFlag)
  check_linker_flag(CXX -fuse-ld=mold COMPILER_KNOWS_MOLD)
  if(COMPILER_KNOWS_MOLD)
    add_link_options(-fuse-ld=mold)
  endif()
endif()
