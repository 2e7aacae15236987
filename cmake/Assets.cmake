# The target `assets` makes everything that ships with the client, in ${PROJECT_BINARY_DIR}/assets.

set(ASSETS ${PROJECT_SOURCE_DIR}/assets)
set(BUILT_ASSETS ${PROJECT_BINARY_DIR}/assets)
set(ASSET_LISTS ${PROJECT_BINARY_DIR}/lists)
file(MAKE_DIRECTORY ${BUILT_ASSETS}/atlas)

# Pictures that take long to draw are shared by all build folders.
set(CACHED ${PROJECT_SOURCE_DIR}/tools/cached)

# list_assets(OUT_FILES OUT_LIST NAME PATTERN...): returns the matching files, and a file with their names. That file changes
# when others are added or removed, so everything that depends on it is made again.
function(list_assets out_files out_list name)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${ARGN})
  list(FILTER files EXCLUDE REGEX "Test\\.cpp$")
  string(REPLACE ";" "\n" lines "${files}")
  file(CONFIGURE OUTPUT ${ASSET_LISTS}/${name}.txt CONTENT "${lines}\n" @ONLY)
  set(${out_files} ${files} PARENT_SCOPE)
  set(${out_list} ${ASSET_LISTS}/${name}.txt PARENT_SCOPE)
endfunction()

# Atlases depend on their sprites and on these sources. They don't depend on the program, which is linked more often.
list_assets(atlas_makers makers_list atlas-makers ${PROJECT_SOURCE_DIR}/tools/atlas/Atlas*.cpp
            ${PROJECT_SOURCE_DIR}/engine/data/CompressedPicture.cpp ${PROJECT_SOURCE_DIR}/engine/render/PicturePackage.cpp)

# add_atlas(NAME UNITS VIEW): makes an atlas of the sprites in assets/sprites/NAME. UNITS: size of an SVG unit in the game.
# VIEW: height of the screen in SVG units at the initial zoom.
function(add_atlas name units view)
  list_assets(sprites list atlas-${name} ${ASSETS}/sprites/${name}/*.svg)
  set(target ${BUILT_ASSETS}/atlas/${name})
  set(made "assets/atlas/${name}.json assets/atlas/${name}@1x.pictures assets/atlas/${name}@2x.pictures")
  add_custom_command(OUTPUT ${target}.json ${target}@1x.pictures ${target}@2x.pictures
                     COMMAND ${CACHED} "${made}" "${list} ${makers_list}" $<TARGET_FILE:atlas> ${target} ${units} ${view} ${list}
                     WORKING_DIRECTORY ${PROJECT_BINARY_DIR}
                     DEPENDS ${list} ${sprites} ${atlas_makers} COMMENT "Drawing the atlas ${name}" VERBATIM)
  set_property(GLOBAL APPEND PROPERTY BUILT_ASSETS ${target}.json)
endfunction()

# add_asset_folder(NAME): copies a folder unchanged.
function(add_asset_folder name)
  list_assets(files list ${name} ${ASSETS}/${name}/*)
  if(files)
    add_custom_command(OUTPUT ${ASSET_LISTS}/${name}.done
                       COMMAND ${CMAKE_COMMAND} -E rm -rf ${BUILT_ASSETS}/${name}
                       COMMAND ${CMAKE_COMMAND} -E copy_directory ${ASSETS}/${name} ${BUILT_ASSETS}/${name}
                       COMMAND ${CMAKE_COMMAND} -E touch ${ASSET_LISTS}/${name}.done
                       DEPENDS ${list} ${files} COMMENT "Copying ${name}" VERBATIM)
    set_property(GLOBAL APPEND PROPERTY BUILT_ASSETS ${ASSET_LISTS}/${name}.done)
  endif()
endfunction()

# On a canvas, two SVG units are one unit. Other atlases have a file "scale" with their UNITS and VIEW, such as "1 766".
file(GLOB atlases CONFIGURE_DEPENDS LIST_DIRECTORIES true RELATIVE ${ASSETS}/sprites ${ASSETS}/sprites/*)
file(GLOB scales CONFIGURE_DEPENDS ${ASSETS}/sprites/*/scale)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${scales})
foreach(atlas ${atlases})
  set(scale 0.5 640)
  if(EXISTS ${ASSETS}/sprites/${atlas}/scale)
    file(STRINGS ${ASSETS}/sprites/${atlas}/scale scale)
    separate_arguments(scale)
  endif()
  add_atlas(${atlas} ${scale})
endforeach()

file(MAKE_DIRECTORY ${BUILT_ASSETS}/sounds)
file(GLOB sounds CONFIGURE_DEPENDS ${ASSETS}/sounds/*.effect ${ASSETS}/sounds/*.score)
foreach(from ${sounds})
  cmake_path(GET from STEM name)
  set(target ${BUILT_ASSETS}/sounds/${name}.ogg)
  add_custom_command(OUTPUT ${target} COMMAND sound ${from} ${target} DEPENDS sound ${from}
                     COMMENT "Playing ${name}" VERBATIM)
  set_property(GLOBAL APPEND PROPERTY BUILT_ASSETS ${target})
endforeach()

foreach(folder avatar layouts skeletons skins texts)
  add_asset_folder(${folder})
endforeach()

foreach(file motion.xml settings.json)
  add_custom_command(OUTPUT ${BUILT_ASSETS}/${file} COMMAND ${CMAKE_COMMAND} -E copy ${ASSETS}/${file} ${BUILT_ASSETS}
                     DEPENDS ${ASSETS}/${file} VERBATIM)
  set_property(GLOBAL APPEND PROPERTY BUILT_ASSETS ${BUILT_ASSETS}/${file})
endforeach()

# The default font, and others for symbols and foreign letters that it lacks.
foreach(font motoya-l-maruberi/MTLmr3m.ttf bizud-gothic/BIZUDPGothic-Regular.ttf dejavu/DejaVuSans.ttf ancient-scripts/Symbola_hint.ttf)
  get_filename_component(name ${font} NAME)
  find_file(FONT_${name} ${font} PATHS /usr/share/fonts/truetype REQUIRED NO_DEFAULT_PATH)
  add_custom_command(OUTPUT ${BUILT_ASSETS}/fonts/${name}
                     COMMAND ${CMAKE_COMMAND} -E copy ${FONT_${name}} ${BUILT_ASSETS}/fonts/${name}
                     DEPENDS ${FONT_${name}} VERBATIM)
  set_property(GLOBAL APPEND PROPERTY BUILT_ASSETS ${BUILT_ASSETS}/fonts/${name})
endforeach()

# Emoji since 2018, of which no package has an outline font.
add_custom_command(OUTPUT ${BUILT_ASSETS}/fonts/NotoEmoji-Newer.ttf
                   COMMAND ${CMAKE_COMMAND} -E copy ${ASSETS}/fonts/NotoEmoji-Newer.ttf ${BUILT_ASSETS}/fonts/NotoEmoji-Newer.ttf
                   DEPENDS ${ASSETS}/fonts/NotoEmoji-Newer.ttf VERBATIM)
set_property(GLOBAL APPEND PROPERTY BUILT_ASSETS ${BUILT_ASSETS}/fonts/NotoEmoji-Newer.ttf)

# The target `host` makes the files of the content host, in ${PROJECT_BINARY_DIR}/host. Some of them ship with the client, too.
# They depend on the drawings and on these sources, not on the program. Some pictures take their size from a layout.
list_assets(drawings list world ${ASSETS}/world/* ${PROJECT_SOURCE_DIR}/sandbox/world/*.json
            ${ASSETS}/layouts/notice/Pickup.xml ${ASSETS}/layouts/notice/BonusPage.xml ${ASSETS}/layouts/quest/TopPage.xml)
list_assets(makers makers_list content-makers ${PROJECT_SOURCE_DIR}/tools/content/* ${atlas_makers})
function(add_content folder made comment)
  add_custom_command(OUTPUT ${ASSET_LISTS}/content-${folder}.done
                     COMMAND ${CACHED} "${made}" "${list} ${makers_list}" $<TARGET_FILE:content> ${PROJECT_SOURCE_DIR} ${folder}
                     COMMAND ${CMAKE_COMMAND} -E touch ${ASSET_LISTS}/content-${folder}.done
                     WORKING_DIRECTORY ${PROJECT_BINARY_DIR}
                     DEPENDS ${list} ${drawings} ${makers_list} ${makers} COMMENT "${comment}" VERBATIM)
endfunction()
add_content(assets "assets/Content assets/InitAvatar assets/sprouts.made assets/tools.made" "Drawing sprouts, tools and faces")
add_content(host host "Drawing what the content host serves")
set_property(GLOBAL APPEND PROPERTY BUILT_ASSETS ${ASSET_LISTS}/content-assets.done)
add_custom_target(host ALL DEPENDS ${ASSET_LISTS}/content-host.done)

get_property(built GLOBAL PROPERTY BUILT_ASSETS)
add_custom_target(assets ALL DEPENDS ${built})
