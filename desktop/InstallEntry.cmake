# Writes the desktop entry, with the schemes that the app itself lists.
file(READ ${source}/Classes/kit/browser/Links.h header)
string(REGEX MATCH "kIncomingSchemes[^{]*{[^}]*}" list "${header}")
string(REGEX MATCHALL "\"[^\"]+\"" schemes "${list}")
list(TRANSFORM schemes REPLACE "\"(.+)\"" "x-scheme-handler/\\1")
set(mime_types "${schemes};")

cmake_path(ABSOLUTE_PATH CMAKE_INSTALL_PREFIX NORMALIZE OUTPUT_VARIABLE prefix)
set(program "${prefix}/${home}/bin/kemlin")
# Only where it must be: xdg-open does not understand the quotes.
if(program MATCHES " ")
    set(program "\"${program}\"")
endif()

set(entry "${prefix}/share/applications/kemlin.desktop")
message(STATUS "Installing: $ENV{DESTDIR}${entry}")
configure_file(${source}/desktop/kemlin.desktop.in "$ENV{DESTDIR}${entry}" @ONLY)
list(APPEND CMAKE_INSTALL_MANIFEST_FILES "${entry}")
