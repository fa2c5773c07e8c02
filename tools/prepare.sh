# Sourced by the scripts in the project's top folder: goes there, and installs the Debian packages that are missing.
cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1

install_packages() {
  local wanted missing=() sudo=()
  mapfile -t wanted < <(grep -v '^#' packages.txt)
  for package in "${wanted[@]}"; do
    dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null | grep -qx installed || missing+=("$package")
  done
  [ ${#missing[@]} -gt 0 ] || return 0
  echo "installing: ${missing[*]}"
  [ "$(id -u)" = 0 ] || sudo=(sudo)
  "${sudo[@]}" apt-get update -qq &&
    "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

install_packages || { echo "could not install the packages listed in packages.txt" >&2; exit 1; }
