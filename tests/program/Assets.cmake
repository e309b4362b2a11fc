# Makes the folder `assets` of the example: its own files, and from the game's only what the SDK's windows are made of.
set(assets ${CMAKE_CURRENT_BINARY_DIR}/assets)
file(MAKE_DIRECTORY ${assets}/Core)
file(CREATE_LINK ${CMAKE_CURRENT_LIST_DIR}/assets/Core/config.json ${assets}/Core/config.json SYMBOLIC)
file(CREATE_LINK ${CMAKE_CURRENT_LIST_DIR}/assets/scenes ${assets}/scenes SYMBOLIC)
foreach(part Localization Promo UI Vendors fonts icons TesterGUI_Layout.template TesterGUI_PanelSettings.template)
    file(CREATE_LINK ${veltrane_SOURCE_DIR}/assets/${part} ${assets}/${part} SYMBOLIC)
endforeach()
