# Values that each publisher of the game sets: cmake -DBILLING_KEY_PAD=... The defaults are for the local server.

set(BILLING_KEY_PAD "a-pad-for-the-local-test-store-which-sells-nothing-for-money" CACHE STRING
    "The 60 characters with which the server scrambles the billing key")
set(AD_WATCHED_TOKEN "adseen" CACHE STRING "The attribution event of a rewarded ad that was watched to its end")
set(AD_REWARDED_TOKEN "adpaid" CACHE STRING "The attribution event of an ad whose reward the server has confirmed")

file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/include/settings/BuildSettings.h CONTENT [[
#pragma once
// Written from cmake/Settings.cmake.

namespace BuildSettings {
inline constexpr char BILLING_KEY_PAD[] = "@BILLING_KEY_PAD@";
inline constexpr char AD_WATCHED_TOKEN[] = "@AD_WATCHED_TOKEN@";
inline constexpr char AD_REWARDED_TOKEN[] = "@AD_REWARDED_TOKEN@";
}
]] @ONLY)
add_library(settings INTERFACE)
target_include_directories(settings INTERFACE ${CMAKE_BINARY_DIR}/include/settings)
