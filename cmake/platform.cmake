# What differs between the platforms that Quelmo is built on.

find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CCACHE})
endif()

if(APPLE)
    # The package manager's libraries; set by ./run.
    list(APPEND CMAKE_PREFIX_PATH $ENV{QUELMO_PREFIXES})
else()
    find_program(MOLD mold)
    if(MOLD)
        add_link_options(-fuse-ld=mold)
    endif()
endif()

# Where the packages put the fonts that are bundled with the program.
if(APPLE)
    set(QUELMO_FONT_FOLDERS $ENV{HOME}/Library/Fonts /Library/Fonts)
    foreach(prefix $ENV{QUELMO_PREFIXES}) # Inter's single weights aren't installed, but lie here
        file(GLOB found ${prefix}/Caskroom/font-inter/*/extras/otf)
        list(APPEND QUELMO_FONT_FOLDERS ${found})
    endforeach()
else()
    set(QUELMO_FONT_FOLDERS /usr/share/fonts/opentype/inter /usr/share/fonts/truetype/material-design-icons-iconfont
                            /usr/share/fonts/truetype/noto)
endif()
