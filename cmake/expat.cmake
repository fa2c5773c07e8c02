# Expat must parse each part of a stream as soon as it arrives. That needs XML_SetReparseDeferralEnabled, which is new
# in 2.6.0, but Debian has added it to 2.5.0, so this checks for the function and not for the version. A negative result
# is not cached, so that the next run of CMake notices an upgrade.
find_package(EXPAT REQUIRED)
include(CheckSymbolExists)
block()
  set(CMAKE_REQUIRED_LIBRARIES EXPAT::EXPAT)
  check_symbol_exists(XML_SetReparseDeferralEnabled expat.h EXPAT_HAS_REPARSE_DEFERRAL)
endblock()
if(NOT EXPAT_HAS_REPARSE_DEFERRAL)
  unset(EXPAT_HAS_REPARSE_DEFERRAL CACHE)
  message(FATAL_ERROR "Expat is too old: install 2.6.0 or later, or Debian's libexpat1-dev 2.5.0-1+deb12u2 or later.")
endif()
