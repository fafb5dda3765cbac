# The licence texts of the software that is shipped inside the program, as its packages bring them.

# quelmo_notice(target name debian-package mac-package licences...): one entry of the notices page. Debian keeps the
# common licences apart from the packages that refer to them. On a Mac the font packages leave what isn't a font in a
# folder of their own, and of the icons' package that isn't their licence: OpenSSL has the same one.
function(quelmo_notice target name debian mac)
    if(APPLE)
        set(texts)
        foreach(prefix $ENV{QUELMO_PREFIXES})
            file(GLOB found ${prefix}/opt/${mac}/LICENSE* ${prefix}/opt/${mac}/COPYING*
                            ${prefix}/Caskroom/${mac}/*/LICENSE* ${prefix}/Caskroom/${mac}/*/OFL*)
            if(NOT found AND "Apache-2.0" IN_LIST ARGN)
                file(GLOB found ${prefix}/opt/openssl@3/LICENSE*)
            endif()
            list(APPEND texts ${found})
        endforeach()
    else()
        set(texts /usr/share/doc/${debian}/copyright)
        foreach(licence ${ARGN})
            list(APPEND texts /usr/share/common-licenses/${licence})
        endforeach()
    endif()

    set(all)
    foreach(text ${texts})
        if(EXISTS ${text} AND NOT IS_DIRECTORY ${text})
            file(READ ${text} one)
            string(APPEND all "${one}\n\n")
        endif()
    endforeach()
    if(NOT all)
        message(WARNING "The licence text of ${name} was not found: the program must not be given away without it.")
        return()
    endif()
    string(MAKE_C_IDENTIFIER ${name} id)
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/notices/${id}.txt CONTENT "@all@" @ONLY)
    set_source_files_properties(${CMAKE_BINARY_DIR}/notices/${id}.txt PROPERTIES QT_RESOURCE_ALIAS ${name})
    qt_add_resources(${target} notice_${id} PREFIX /assets/notices FILES ${CMAKE_BINARY_DIR}/notices/${id}.txt)
endfunction()
