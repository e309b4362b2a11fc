# The package that players install:  ninja -C build/dev package
install(TARGETS veltrane master_server)
install(DIRECTORY assets/ DESTINATION share/veltrane
        PATTERN README.md EXCLUDE
        PATTERN scenes/Look EXCLUDE
        PATTERN scenes/Workbench EXCLUDE)
install(FILES app/veltrane.desktop DESTINATION share/applications)
install(FILES assets/icons/pin_car.png DESTINATION share/icons/hicolor/128x128/apps RENAME veltrane.png)

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_CONTACT Quillfen)
set(CPACK_STRIP_FILES ON)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_COMPRESSION_TYPE xz)
set(CPACK_THREADS 0)  # as many as there are processors
set(CPACK_DEBIAN_PACKAGE_SECTION games)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
# Libraries that the game loads while it runs. CPack adds those that the programs are linked with.
set(CPACK_DEBIAN_PACKAGE_DEPENDS "libegl1, libgl1, libgl1-mesa-dri")
# Lets all users read the installed folders, even if the package is made under a strict umask.
set(CPACK_PRE_BUILD_SCRIPTS ${PROJECT_BINARY_DIR}/open_folders.cmake)
file(WRITE ${CPACK_PRE_BUILD_SCRIPTS}
     "execute_process(COMMAND chmod -R go+rX \"\${CPACK_TEMPORARY_INSTALL_DIRECTORY}\")\n")
include(CPack)
