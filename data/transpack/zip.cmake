# cmake -DFOLDER=... -DARCHIVE=... -P zip.cmake
file(GLOB_RECURSE files RELATIVE ${FOLDER} ${FOLDER}/*)
cmake_path(GET ARCHIVE PARENT_PATH destination)
file(MAKE_DIRECTORY ${destination})
execute_process(COMMAND ${CMAKE_COMMAND} -E env TZ=UTC ${CMAKE_COMMAND} -E tar cf ${ARCHIVE}.part --format=zip
    --mtime=2024-01-01 ${files} WORKING_DIRECTORY ${FOLDER} COMMAND_ERROR_IS_FATAL ANY)
file(RENAME ${ARCHIVE}.part ${ARCHIVE})
