# What `run` and `test` share. Both stand in the project's folder.
set -euo pipefail

# Builds of the same code in another folder, such as a fresh clone, find each other's results.
export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1
# Without these it keeps nothing that was compiled with a precompiled header.
export CCACHE_SLOPPINESS=pch_defines,time_macros
# Or it reads those headers, which are large, for each file that uses them.
export CCACHE_INODECACHE=1

# How much runs at a time. Less leaves a shared machine to others.
jobs=${CMAKE_BUILD_PARALLEL_LEVEL:-$(nproc)}

# Installs what is missing of these groups of packages.txt.
need() {
  local wanted missing sudo=
  wanted=$(for group; do sed -n "/^\[$group\]/,/^\[/{/^[a-z]/p}" packages.txt; done)
  missing=$(comm -23 <(sort <<<"$wanted") <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' |
    sed -n 's/^installed //p' | sort))
  [ -n "$missing" ] || return 0
  [ "$(id -u)" = 0 ] || sudo=sudo
  echo "Installing" $missing
  local apt="apt-get -qq -o DPkg::Lock::Timeout=300 -o Acquire::Retries=3"
  $sudo $apt update
  $sudo env DEBIAN_FRONTEND=noninteractive $apt install --yes --no-install-recommends $missing \
    </dev/null >/dev/null
}

# build FOLDER "TARGETS" [CMAKE OPTIONS]
build() {
  local folder=$1 targets=$2
  shift 2
  [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja "$@" >"$folder.log" 2>&1 || {
    cat "$folder.log"
    return 1
  }
  local quiet=--quiet
  [ ! -t 1 ] || quiet=
  # A few mistakes at a time, so that one run tells them all.
  ninja -C "$folder" -k 20 -j "$jobs" $quiet $targets
}
