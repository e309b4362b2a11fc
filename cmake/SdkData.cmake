# Cached, because programs in other projects call the function below, too.
set(veltrane_VERSION ${PROJECT_VERSION} CACHE INTERNAL "Version of the SDK's modules")

# veltrane_sdk_data(ASSETS SOURCE)
#
# For a program that uses the SDK: writes what the SDK reads about the build into the folder ASSETS, and defines
# VELTRANE_CONFIG_HASH in SOURCE, which passes it to ConnectSdk(). SOURCE belongs to the calling CMakeLists.txt.
function(veltrane_sdk_data assets source)
    # The SDK only trusts a stored patch of the configuration that it was made for.
    set(config ${assets}/Core/config.json)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${config})
    file(MD5 ${config} hash)
    set_source_files_properties(${source} PROPERTIES COMPILE_DEFINITIONS VELTRANE_CONFIG_HASH="${hash}")

    file(CONFIGURE OUTPUT ${assets}/Core/BuildDefines/platformInfo.txt CONTENT "3")  # Android
    set(modules "")
    foreach(name Core Events Localization Data Audio Assets UI Ads CrossPromo Tester)
        string(TOLOWER ${name} id)
        list(APPEND modules "{\"id\":\"${id}\",\"version\":\"${veltrane_VERSION}\",\"displayName\":\"${name}\"}")
    endforeach()
    foreach(id medley appsflyer_sdk razir_facade)  # reports on revenue look for these ids
        list(APPEND modules "{\"id\":\"${id}\",\"version\":\"${veltrane_VERSION}\",\"displayName\":\"${id}\"}")
    endforeach()
    list(JOIN modules ",\n " modules)
    file(CONFIGURE OUTPUT ${assets}/Core/CoreModuleVersions.json CONTENT "[${modules}]\n")
endfunction()
