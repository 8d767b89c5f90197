# The newest clang from 16 on that this system has.
set(names)
foreach(version RANGE 40 16 -1)
  list(APPEND names clang++-${version})
endforeach()
find_program(NEWEST_CLANG NAMES ${names} clang++)
if(NOT NEWEST_CLANG)
  message(FATAL_ERROR "Lampfolk is built with clang 16 or newer, and there is none. tools/setup installs it.")
endif()
set(CMAKE_CXX_COMPILER ${NEWEST_CLANG})

# What was compiled once is taken from ccache, where there is one.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros ccache)
endif()
