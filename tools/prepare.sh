# Sourced by the project's scripts. Changes to the project's top folder, installs the Debian packages of packages.txt that
# are missing or too old, and removes builds that can no longer be used.
cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1

# Java can only open files in a folder with an umlaut in its name if the locale uses UTF-8.
[[ $(locale charmap 2>/dev/null) = UTF-8 ]] || export LC_ALL=C.UTF-8

# Called when the script fails. Tells whether a disk is full, because many programs do not report this. Also tells what to
# do if another user has built the project, for example with sudo.
written_folders=("$PWD" "${TMPDIR:-/tmp}")
explain_failure() {
  local owner
  df --output=avail,file "${written_folders[@]}" 2>/dev/null |
    awk 'NR > 1 && $1 < 1024 { $1 = ""; print "There is no space left on the disk that contains" $0 }' || true
  owner=$(find build ! -type l ! -writable ! -user "$EUID" -printf %u -quit 2>/dev/null) || true
  [ -z "$owner" ] || echo "Please delete the folder $PWD/build. Only the user $owner can change all of its files."
} >&2
trap '[ $? = 0 ] || explain_failure' EXIT

# These options make Java start faster and use less memory. Its speed matters little, since the game is native code.
java_options="-XX:TieredStopAtLevel=1 -XX:+UseSerialGC -Xms8m"

required_packages() { grep -v '^#' packages.txt; }

# Prints the names of the required packages that are missing or too old.
missing_packages() {
  local -A installed
  local state package version minimum
  while read -r state package version; do
    [ "$state" != installed ] || installed[$package]=$version
  done < <(required_packages | cut -d' ' -f1 | xargs dpkg-query -W -f '${db:Status-Status} ${Package} ${Version}\n' 2>/dev/null)
  while read -r package minimum; do
    version=${installed[$package]:-}
    if [ -z "$version" ] || { [ -n "$minimum" ] && dpkg --compare-versions "$version" lt "$minimum"; }; then
      echo "$package"
    fi
  done < <(required_packages)
}

install_packages() {
  local missing sudo=()
  if ! command -v apt-get >/dev/null; then
    echo "apt-get was not found. Please install the equivalents of these Debian packages:"
    required_packages | sed 's/ / >= /' | paste -sd,
    return 0
  fi
  mapfile -t missing < <(missing_packages)
  [ ${#missing[@]} -gt 0 ] || return 0
  echo "installing packages: ${missing[*]}"
  [ "$(id -u)" = 0 ] || sudo=(sudo)
  "${sudo[@]}" apt-get update -qq &&
    "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# Prints the available CMake presets and ends the script if $1 is none of them.
require_preset() {
  local presets
  presets=$(cmake --list-presets)
  [[ $presets == *"\"$1\""* ]] || { echo "$presets" >&2; exit 2; }
}

# Removes builds that were configured in another folder, because a copied or moved project would still use the files of
# the old folder. Also removes builds that another version of CMake has configured, because a system with a new version
# usually has its libraries in other places, too.
remove_outdated_builds() {
  local cache build source_folder version
  version=$(cmake --version | sed -n 's/^cmake version //p')
  for cache in build/*/CMakeCache.txt; do
    [ -f "$cache" ] || continue
    build=$(dirname "$cache")
    source_folder=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache")
    # Each version of CMake that has tried to configure the build has left a folder with its number.
    [[ $source_folder -ef . && $(echo "$build"/CMakeFiles/[0-9]*) == "$build/CMakeFiles/$version" ]] || rm -rf "$build"
  done
}

install_packages || { echo "Could not install the packages listed in packages.txt." >&2; exit 1; }
remove_outdated_builds
