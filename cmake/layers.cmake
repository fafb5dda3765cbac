# Each layer of the program is a library of its own that links the layers below it only:
# a store file that includes a widget does not build.

add_library(quelmo_flags INTERFACE)
# A newer compiler or library warns of more, which must not keep anybody from building the program.
target_compile_options(quelmo_flags INTERFACE -Wall -Wextra $<$<CONFIG:Debug>:-Werror> -Wno-missing-field-initializers
                                              -Wno-unused-lambda-capture -Wno-error=deprecated-declarations)
target_compile_definitions(quelmo_flags INTERFACE QT_NO_FOREACH QT_NO_KEYWORDS)
if(QUELMO_SANITIZE)
    # Clang can't check the function pointers of coroutines.
    target_compile_options(quelmo_flags INTERFACE -fsanitize=address,undefined -fno-sanitize=function
                                                  -fno-omit-frame-pointer
                                                  -fno-sanitize-recover=undefined)
    target_link_options(quelmo_flags INTERFACE -fsanitize=address,undefined)
endif()

# quelmo_layer(name folders uses...): all sources below src/folder, linked with what it uses.
function(quelmo_layer name folders)
    set(sources)
    foreach(folder ${folders})
        file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp
             ${CMAKE_SOURCE_DIR}/src/${folder}/*.h)
        list(APPEND sources ${found})
    endforeach()
    add_library(${name} STATIC ${sources})
    set_target_properties(${name} PROPERTIES POSITION_INDEPENDENT_CODE ON) # they become part of a shared one
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
    target_link_libraries(${name} PUBLIC quelmo_flags ${ARGN})
    if(QUELMO_PRECOMPILE)
        set(header ${CMAKE_SOURCE_DIR}/src/precompiled.h)
        if(folders MATCHES "^ui")
            set(header ${CMAKE_SOURCE_DIR}/src/ui/precompiled.h)
        endif()
        target_precompile_headers(${name} PRIVATE ${header})
    endif()
endfunction()
