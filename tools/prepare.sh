# Sourced by the project's scripts: goes to its top folder, removes builds that belong to another folder, and installs
# the Debian packages that are missing or older than packages.txt asks for.
cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1

# In other locales Java cannot open files below a folder whose name has an umlaut.
[[ $(locale charmap 2>/dev/null) = UTF-8 ]] || export LC_ALL=C.UTF-8

# The game is native code; its Java side is small, and starts sooner and stays smaller this way.
java_options="-XX:TieredStopAtLevel=1 -XX:+UseSerialGC -Xms8m"

required_packages() { grep -v '^#' packages.txt; }

# Prints the names of the packages that are not there in a version that will do.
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
    echo "There is no apt here. The build needs what Debian calls: $(required_packages | sed 's/ / >= /' | paste -sd,)"
    return 0
  fi
  mapfile -t missing < <(missing_packages)
  [ ${#missing[@]} -gt 0 ] || return 0
  echo "installing: ${missing[*]}"
  [ "$(id -u)" = 0 ] || sudo=(sudo)
  "${sudo[@]}" apt-get update -qq &&
    "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# Ends the script when there is no such build, and says which there are.
require_preset() {
  local presets
  presets=$(cmake --list-presets)
  [[ $presets == *"\"$1\""* ]] || { echo "$presets" >&2; exit 2; }
}

# A checkout that was copied or moved together with its builds would go on using the files of the old folder.
remove_builds_of_other_folders() {
  local cache source_folder
  for cache in build/*/CMakeCache.txt; do
    [ -f "$cache" ] || continue
    source_folder=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache")
    [ "$source_folder" -ef . ] || rm -r "$(dirname "$cache")"
  done
}

remove_builds_of_other_folders
install_packages || { echo "could not install the packages listed in packages.txt" >&2; exit 1; }
