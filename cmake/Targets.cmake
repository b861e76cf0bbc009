# Qt's headers are most of every file's compile time, so they are compiled once, in two sets. They fit only files that
# are compiled in the same way, and CMake would give those of programs -fPIE.
add_compile_options(-fPIC)
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/empty.cpp CONTENT "")
set(core_headers <QByteArray> <QDateTime> <QDebug> <QDir> <QFile> <QFileInfo> <QHash> <QJsonArray> <QJsonDocument>
    <QJsonObject> <QMap> <QObject> <QRegularExpression> <QSet> <QString> <QStringList> <QUrl> <QVariant> <algorithm>
    <functional> <map> <memory> <mutex> <optional> <unordered_map> <vector>)
add_library(precompiled-core OBJECT ${PROJECT_BINARY_DIR}/empty.cpp)
target_link_libraries(precompiled-core PRIVATE Qt6::Core)
target_precompile_headers(precompiled-core PRIVATE ${core_headers})
add_library(precompiled-ui OBJECT ${PROJECT_BINARY_DIR}/empty.cpp)
target_link_libraries(precompiled-ui PRIVATE Qt6::Quick)
target_precompile_headers(precompiled-ui PRIVATE ${core_headers} <QPainter> <QPointer> <QQuickItem> <QQuickWindow>)

# The flags that kemlin_library, kemlin_test and kemlin_benchmark share:
#   CORE       precompiles Qt Core; UI precompiles Qt Quick too; neither, for plain C++
#   OPTIMISED  is built with -O2 in every build type, for code that works through whole dictionaries
function(kemlin_apply_flags target)
    if(arg_OPTIMISED)
        target_compile_options(${target} PRIVATE -O2)
    elseif(arg_UI)
        target_precompile_headers(${target} REUSE_FROM precompiled-ui)
    elseif(arg_CORE)
        target_precompile_headers(${target} REUSE_FROM precompiled-core)
    endif()
endfunction()

# The sources of the current folder and of those below it, less folders that are a target of their own.
function(kemlin_sources out)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp *.qrc)
    file(GLOB_RECURSE lists CMakeLists.txt)
    list(REMOVE_ITEM lists ${CMAKE_CURRENT_SOURCE_DIR}/CMakeLists.txt)
    foreach(list IN LISTS lists)
        cmake_path(GET list PARENT_PATH folder)
        foreach(source IN LISTS sources)
            cmake_path(IS_PREFIX folder ${source} inside)
            if(inside)
                list(REMOVE_ITEM sources ${source})
            endif()
        endforeach()
    endforeach()
    set(${out} ${sources} PARENT_SCOPE)
endfunction()

# kemlin_library(name [CORE|UI] [OPTIMISED] [PUBLIC targets...] [PRIVATE targets...])
#
# Makes the current folder a library whose headers are included as "name/Header.h". That path exists only for targets
# that link to it, so an include against the order of the folders fails to compile.
function(kemlin_library name)
    cmake_parse_arguments(arg "CORE;UI;OPTIMISED" "" "PUBLIC;PRIVATE" ${ARGN})
    kemlin_sources(sources)
    add_library(${name} STATIC ${sources})
    set(include_dir ${PROJECT_BINARY_DIR}/include/${name})
    file(MAKE_DIRECTORY ${include_dir})
    file(CREATE_LINK ${CMAKE_CURRENT_SOURCE_DIR} ${include_dir}/${name} SYMBOLIC)
    target_include_directories(${name} PUBLIC ${include_dir})
    target_link_libraries(${name} PUBLIC ${arg_PUBLIC} PRIVATE ${arg_PRIVATE})
    kemlin_apply_flags(${name})
endfunction()

# kemlin_test(name [CORE|UI] [OPTIMISED] LINK targets... [NEEDS targets...] [TIMEOUT seconds])
#
# Makes the current folder the program test-name. Each of its cases runs in a process of its own, as name.Suite.Case.
function(kemlin_test name)
    cmake_parse_arguments(arg "CORE;UI;OPTIMISED" "TIMEOUT" "LINK;NEEDS" ${ARGN})
    if(NOT arg_TIMEOUT)
        set(arg_TIMEOUT 120)
    endif()
    kemlin_sources(sources)
    add_executable(test-${name} ${sources})
    target_link_libraries(test-${name} PRIVATE ${arg_LINK} GTest::gmock GTest::gtest)
    add_dependencies(test-${name} resources ${arg_NEEDS})
    kemlin_apply_flags(test-${name})
    include(GoogleTest)
    gtest_discover_tests(test-${name} TEST_PREFIX ${name}. DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
        NO_PRETTY_VALUES PROPERTIES TIMEOUT ${arg_TIMEOUT})
endfunction()

# kemlin_benchmark(name [CORE|UI] [OPTIMISED] LINK targets... [NEEDS targets...])
#
# Makes the current folder the program bench-name.
function(kemlin_benchmark name)
    cmake_parse_arguments(arg "CORE;UI;OPTIMISED" "" "LINK;NEEDS" ${ARGN})
    kemlin_sources(sources)
    add_executable(bench-${name} ${sources})
    target_link_libraries(bench-${name} PRIVATE ${arg_LINK} benchmark::benchmark)
    add_dependencies(bench-${name} resources ${arg_NEEDS})
    kemlin_apply_flags(bench-${name})
endfunction()

# Adds every folder below the current one that has a CMakeLists.txt.
function(kemlin_add_folders)
    file(GLOB lists CONFIGURE_DEPENDS */CMakeLists.txt)
    foreach(list IN LISTS lists)
        cmake_path(GET list PARENT_PATH folder)
        add_subdirectory(${folder})
    endforeach()
endfunction()
