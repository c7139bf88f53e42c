# Precompiled headers. They hold only libraries, so no change of ours rebuilds them.
#
# A precompiled header contains the path of its build folder and differs in every clone. To keep ccache useful, the
# header itself is never cached, and ccache identifies it by a checksum of its preprocessed text (the .sum file).
# CMake would also name the header's source, by a path that ccache doesn't make relative.
set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -include-pch <PCH_FILE>)

function(precompiled_header name)
  set(folder ${CMAKE_BINARY_DIR}/CMakeFiles/${name}.dir)
  list(TRANSFORM ARGN PREPEND "#include " OUTPUT_VARIABLE includes)
  list(JOIN includes "\n" includes)
  file(CONFIGURE OUTPUT ${folder}/headers.cpp CONTENT "${includes}\n")
  execute_process(COMMAND ${CMAKE_CXX_COMPILER} -std=c++23 -E -P -dD ${folder}/headers.cpp
    OUTPUT_VARIABLE text COMMAND_ERROR_IS_FATAL ANY)
  string(SHA256 checksum "${text}")
  file(CONFIGURE OUTPUT ${folder}/cmake_pch.hxx.pch.sum CONTENT "${checksum}\n")

  add_library(${name} OBJECT ${folder}/headers.cpp)
  set_target_properties(${name} PROPERTIES CXX_COMPILER_LAUNCHER "")
  target_precompile_headers(${name} PRIVATE ${ARGN})
endfunction()

set(common_headers
  <algorithm> <array> <charconv> <chrono> <cmath> <coroutine> <deque> <expected> <filesystem> <functional> <map>
  <memory> <mutex> <numbers> <optional> <random> <ranges> <set> <source_location> <span> <string> <unordered_map>
  <variant> <vector>
  <boost/describe.hpp> <boost/mp11/algorithm.hpp> <boost/smart_ptr/intrusive_ptr.hpp>
  <boost/smart_ptr/intrusive_ref_counter.hpp> <fmt/format.h> <fmt/ranges.h>)
precompiled_header(source_headers ${common_headers})
precompiled_header(test_headers ${common_headers} <gtest/gtest.h>)
target_link_libraries(source_headers PRIVATE fmt::fmt)
target_link_libraries(test_headers PRIVATE fmt::fmt GTest::gtest)
