# Clang on every platform. GCC 12 destroys twice what is made inside a co_await expression, such as a lambda
# that has captured a text.
if(NOT CMAKE_CXX_COMPILER AND NOT DEFINED ENV{CXX})
    find_program(CMAKE_CXX_COMPILER clang++ REQUIRED)
endif()
