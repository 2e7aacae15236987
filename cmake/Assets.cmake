# What ships with the client, made ready in ${PROJECT_BINARY_DIR}/assets: the target `assets`.

set(ASSETS ${PROJECT_SOURCE_DIR}/assets)
set(BUILT_ASSETS ${PROJECT_BINARY_DIR}/assets)
set(ASSET_LISTS ${PROJECT_BINARY_DIR}/lists)
file(MAKE_DIRECTORY ${BUILT_ASSETS}/atlas)

# What takes long to draw is drawn once for all build folders.
set(KEPT ${PROJECT_SOURCE_DIR}/tools/kept)

# list_assets(OUT_FILES OUT_LIST NAME PATTERN...): the files, and a file with their names, which changes when one is
# added or removed and so makes what depends on it again.
function(list_assets out_files out_list name)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${ARGN})
  list(FILTER files EXCLUDE REGEX "Test\\.cpp$")
  string(REPLACE ";" "\n" lines "${files}")
  file(CONFIGURE OUTPUT ${ASSET_LISTS}/${name}.txt CONTENT "${lines}\n" @ONLY)
  set(${out_files} ${files} PARENT_SCOPE)
  set(${out_list} ${ASSET_LISTS}/${name}.txt PARENT_SCOPE)
endfunction()

# Atlases are made again when a sprite or one of these sources changes, not each time that the program is linked.
list_assets(atlas_makers makers_list atlas-makers ${PROJECT_SOURCE_DIR}/tools/atlas/Atlas*.cpp
            ${PROJECT_SOURCE_DIR}/engine/data/CompressedPicture.cpp ${PROJECT_SOURCE_DIR}/engine/render/PicturePackage.cpp)

# add_atlas(NAME UNITS VIEW): the sprites of assets/sprites/NAME. UNITS: what one SVG unit measures in the game.
# VIEW: how many SVG units the screen shows from top to bottom at the first zoom.
function(add_atlas name units view)
  list_assets(sprites list atlas-${name} ${ASSETS}/sprites/${name}/*.svg)
  set(target ${BUILT_ASSETS}/atlas/${name})
  set(made "assets/atlas/${name}.json assets/atlas/${name}@1x.pictures assets/atlas/${name}@2x.pictures")
  add_custom_command(OUTPUT ${target}.json ${target}@1x.pictures ${target}@2x.pictures
                     COMMAND ${KEPT} "${made}" "${list} ${makers_list}" $<TARGET_FILE:atlas> ${target} ${units} ${view} ${list}
                     WORKING_DIRECTORY ${PROJECT_BINARY_DIR}
                     DEPENDS ${list} ${sprites} ${atlas_makers} COMMENT "Drawing the atlas ${name}" VERBATIM)
  set_property(GLOBAL APPEND PROPERTY BUILT_ASSETS ${target}.json)
endfunction()

# add_asset_folder(NAME [FROM]): a folder that ships as it is.
function(add_asset_folder name)
  set(from ${ASSETS}/${name})
  if(ARGC GREATER 1)
    set(from ${ARGV1})
  endif()
  list_assets(files list ${name} ${from}/*)
  if(files)
    add_custom_command(OUTPUT ${ASSET_LISTS}/${name}.done
                       COMMAND ${CMAKE_COMMAND} -E rm -rf ${BUILT_ASSETS}/${name}
                       COMMAND ${CMAKE_COMMAND} -E copy_directory ${from} ${BUILT_ASSETS}/${name}
                       COMMAND ${CMAKE_COMMAND} -E touch ${ASSET_LISTS}/${name}.done
                       DEPENDS ${list} ${files} COMMENT "Copying ${name}" VERBATIM)
    set_property(GLOBAL APPEND PROPERTY BUILT_ASSETS ${ASSET_LISTS}/${name}.done)
  endif()
endfunction()

# On the canvas two SVG units are one. An atlas for elsewhere says its own numbers in a file "scale": "1 766".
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

# The house font, and what has the signs and foreign letters that it lacks.
foreach(font motoya-l-maruberi/MTLmr3m.ttf bizud-gothic/BIZUDPGothic-Regular.ttf dejavu/DejaVuSans.ttf ancient-scripts/Symbola_hint.ttf)
  get_filename_component(name ${font} NAME)
  find_file(FONT_${name} ${font} PATHS /usr/share/fonts/truetype REQUIRED NO_DEFAULT_PATH)
  add_custom_command(OUTPUT ${BUILT_ASSETS}/fonts/${name}
                     COMMAND ${CMAKE_COMMAND} -E copy ${FONT_${name}} ${BUILT_ASSETS}/fonts/${name}
                     DEPENDS ${FONT_${name}} VERBATIM)
  set_property(GLOBAL APPEND PROPERTY BUILT_ASSETS ${BUILT_ASSETS}/fonts/${name})
endforeach()

# Emoji since 2018, which no packaged face has in outlines.
add_custom_command(OUTPUT ${BUILT_ASSETS}/fonts/NotoEmoji-Newer.ttf
                   COMMAND ${CMAKE_COMMAND} -E copy ${ASSETS}/fonts/NotoEmoji-Newer.ttf ${BUILT_ASSETS}/fonts/NotoEmoji-Newer.ttf
                   DEPENDS ${ASSETS}/fonts/NotoEmoji-Newer.ttf VERBATIM)
set_property(GLOBAL APPEND PROPERTY BUILT_ASSETS ${BUILT_ASSETS}/fonts/NotoEmoji-Newer.ttf)

# What the content host serves, made in ${PROJECT_BINARY_DIR}/host: the target `host`. Some of it ships with the client, too.
# It is made again when a drawing or one of these sources changes, not each time that the program is linked.
# Some pictures are as large as the pages that show them.
list_assets(drawings list world ${ASSETS}/world/* ${PROJECT_SOURCE_DIR}/sandbox/world/*.json
            ${ASSETS}/layouts/notice/Pickup.xml ${ASSETS}/layouts/notice/BonusPage.xml ${ASSETS}/layouts/quest/TopPage.xml)
list_assets(makers makers_list content-makers ${PROJECT_SOURCE_DIR}/tools/content/* ${atlas_makers})
function(add_content folder made comment)
  add_custom_command(OUTPUT ${ASSET_LISTS}/content-${folder}.done
                     COMMAND ${KEPT} "${made}" "${list} ${makers_list}" $<TARGET_FILE:content> ${PROJECT_SOURCE_DIR} ${folder}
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
