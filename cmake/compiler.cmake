# Clang on every platform. GCC 12 destroys twice what is made inside a co_await expression, such as a lambda
# that has captured a text.
if(NOT CMAKE_CXX_COMPILER AND NOT DEFINED ENV{CXX})
    find_program(CMAKE_CXX_COMPILER clang++ REQUIRED)
endif()
set(CMAKE_OSX_DEPLOYMENT_TARGET 12.0 CACHE STRING "The oldest macOS that the program starts on")
