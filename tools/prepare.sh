# Sourced by the project's scripts: goes to its top folder, removes builds that belong to another folder, and installs
# the Debian packages that are missing or older than packages.txt asks for.
cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1

# The game is native code; its Java side is small, and starts sooner and stays smaller this way.
java_options="-XX:TieredStopAtLevel=1 -XX:+UseSerialGC -Xms8m"

wanted_packages() { grep -v '^#' packages.txt; }

# Prints the names of the packages that are not there in a version that will do.
lacking_packages() {
  local -A installed
  local state package version least
  while read -r state package version; do
    [ "$state" != installed ] || installed[$package]=$version
  done < <(wanted_packages | cut -d' ' -f1 | xargs dpkg-query -W -f '${db:Status-Status} ${Package} ${Version}\n' 2>/dev/null)
  while read -r package least; do
    version=${installed[$package]:-}
    if [ -z "$version" ] || { [ -n "$least" ] && dpkg --compare-versions "$version" lt "$least"; }; then
      echo "$package"
    fi
  done < <(wanted_packages)
}

install_packages() {
  local lacking sudo=()
  if ! command -v apt-get >/dev/null; then
    echo "There is no apt here. The build needs what Debian calls: $(wanted_packages | sed 's/ / >= /' | paste -sd,)"
    return 0
  fi
  mapfile -t lacking < <(lacking_packages)
  [ ${#lacking[@]} -gt 0 ] || return 0
  echo "installing: ${lacking[*]}"
  [ "$(id -u)" = 0 ] || sudo=(sudo)
  "${sudo[@]}" apt-get update -qq &&
    "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${lacking[@]}" >/dev/null
}

# Ends the script when there is no such build, and says which there are.
require_preset() {
  local presets
  presets=$(cmake --list-presets)
  [[ $presets == *"\"$1\""* ]] || { echo "$presets" >&2; exit 2; }
}

# A checkout that was copied or moved together with its builds would go on using the files of the old folder.
remove_builds_of_other_folders() {
  local cache home
  for cache in build/*/CMakeCache.txt; do
    [ -f "$cache" ] || continue
    home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache")
    [ "$home" -ef . ] || rm -r "$(dirname "$cache")"
  done
}

remove_builds_of_other_folders
install_packages || { echo "could not install the packages listed in packages.txt" >&2; exit 1; }
