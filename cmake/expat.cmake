# Expat must be able to parse each piece of a stream at once. Its version number does not tell: Debian added
# that to 2.5.0. Asked anew until it is there, so that an upgrade is noticed.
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
