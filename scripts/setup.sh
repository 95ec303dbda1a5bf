# Shared by ./play and ./check: packages and build. Sourced from the root of the repository.

game_packages="build-essential cmake ninja-build pkg-config libsdl2-dev libwayland-dev libvulkan-dev mesa-vulkan-drivers
  libpango1.0-dev libpng-dev libjpeg-dev libsleef-dev glslang-tools spirv-tools fontconfig
  fonts-open-sans fonts-noto-core"
check_packages="vulkan-validationlayers xvfb xauth xdotool libgtest-dev libgmock-dev libbenchmark-dev"

# Installs the packages that are missing; asks nothing and says nothing when all are there.
install_packages() {
  if ! command -v dpkg-query >/dev/null; then
    echo "This is not Debian or Ubuntu: please install these yourself, by the names they have here:" $*
    return
  fi
  # With the names that installed packages stand in for.
  local package missing="" installed
  installed=$(dpkg-query -W -f='${db:Status-Status} ${Package} ${Provides}\n' | sed -n 's/^installed //p' | tr -s ', ' '\n')
  for package in "$@"; do
    grep -qxF "$package" <<<"$installed" || missing="$missing $package"
  done
  [ -z "$missing" ] && return
  echo "Installing packages:$missing"
  local as_root=""
  [ "$(id -u)" = 0 ] || as_root="sudo"
  # A new system often installs something by itself at first. apt-get waits for that, but not for new lists.
  $as_root env LC_ALL=C DEBIAN_FRONTEND=noninteractive bash -o pipefail -c '
    while problem=$(apt-get update -qq 2>&1); [[ $problem = *"Could not get lock"* ]]; do
      [ -n "$told" ] || echo "$0"
      told=yes
      sleep 2
    done
    [ -z "$problem" ] || echo "$problem"
    apt-get install --no-install-recommends -q -y -o DPkg::Lock::Timeout=1200 "$@" |
      sed -un -e "/^Waiting/ { s/.*/$0/p" -e ":on" -e "n" -e "b on" -e "}"' \
    "Waiting until another installation has ended" $missing && return
  echo "That did not work. With a network, root has to run this:"
  echo "  apt-get update; apt-get install --no-install-recommends$missing"
  return 1
}

# build TARGET...: the release preset. On a terminal the progress shows; elsewhere only what went wrong.
# With tests=ON the tests are among the targets.
build() {
  local log=build/release/build.log settings=build/release/CMakeCache.txt locked
  locked=$(find . build game -maxdepth 2 -path './*' -prune -o ! -writable -print -quit 2>/dev/null || true)
  if [ -n "$locked" ]; then
    if [ "$(id -u)" = 0 ] || [ -O "$locked" ]; then
      echo "Kelva is built where it lies, but $PWD can't be written: copy it to another folder"
    else
      echo "$PWD/$locked belongs to another user, perhaps since a start with sudo. This gives it back:"
      echo "  sudo chown -R $(id -un) '$PWD'"
    fi
    return 1
  fi
  # A folder that was moved, renamed or copied remembers where it was.
  if [ ! -f build/release/build.ninja ] || ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" $settings ||
    { [ -n "$tests" ] && ! grep -qxF "KELVA_TESTS:BOOL=$tests" $settings; }; then
    echo "Preparing the build"
    mkdir -p build/release
    rm -rf $settings build/release/CMakeFiles
    cmake --preset release ${tests:+-DKELVA_TESTS=$tests} >"$log" 2>&1 || { tail -40 "$log"; return 1; }
  fi
  echo "Building"
  if [ -t 1 ]; then
    cmake --build build/release --target "$@"
  else
    cmake --build build/release --target "$@" >"$log" 2>&1 || { grep -vE '^\[[0-9]+/[0-9]+\] (Build|Link)' "$log" | head -100; return 1; }
  fi
}
