# For ./run and ./test: installs the Debian packages that are missing, then configures and builds.

cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1
export LANG=${LANG:-C.UTF-8}

install_packages() {
  install_missing $(grep -v '^#' cmake/packages.txt)
  # Debian 13 has Qt's plugins for SVG in a package of their own, which Debian 12 doesn't know.
  ! apt-cache show qt6-svg-plugins >/dev/null 2>&1 || install_missing qt6-svg-plugins
}

install_missing() {
  local installed missing
  installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' "$@" 2>/dev/null | sed -n 's/^installed //p' | sort -u)
  missing=$(comm -23 <(printf '%s\n' "$@" | sort -u) <(echo "$installed"))
  [ -z "$missing" ] && return

  local root=
  [ "$(id -u)" = 0 ] || root=sudo
  echo "Installing:" $missing
  $root apt-get update -q -o Acquire::Retries=1 &&
    $root env DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends -o Acquire::Retries=1 $missing ||
    { echo "Install these packages as root, then start again:" $missing >&2; exit 1; }
}

# build TARGET: everything that the target needs.
build() {
  install_packages
  [ -f build/build.ninja ] || cmake -S . -B build -G Ninja || exit 1
  cmake --build build --target "$1" || exit 1
}
