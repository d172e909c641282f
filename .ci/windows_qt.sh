# Qt's base for Windows, from Debian's source: configured, but not built. That takes a minute instead
# of an hour, and its headers are all that a compiler asks for.
#   windows_qt FOLDER     configures it there, unless it is there already
windows_qt() (
  [ ! -f "$1/build/ready" ] || exit 0
  local toolchain=$PWD/cmake/windows.cmake feature options=()
  mkdir -p "$1"
  cd "$1"
  unpack_source qt6-base
  # Debian's package lacks the source of tablets. The others are left out because nothing uses them.
  for feature in tabletevent sql dbus printsupport widgets vulkan zstd system_zlib pkg_config; do
    options+=("-DFEATURE_$feature=OFF")
  done
  # Installed where it is built, it can be found without having been built.
  cmake -S qt6-base -B build -G Ninja -DCMAKE_TOOLCHAIN_FILE="$toolchain" \
    -DCMAKE_INSTALL_PREFIX="$PWD/build" -DCMAKE_BUILD_TYPE=Release \
    -DQT_HOST_PATH=/usr -DQT_HOST_PATH_CMAKE_DIR="/usr/lib/$(gcc -print-multiarch)/cmake" \
    -DQT_BUILD_{TOOLS_WHEN_CROSSCOMPILING,EXAMPLES,TESTS}=OFF \
    -DINPUT_opengl=no "${options[@]}" >configure.log 2>&1 || {
    tail -n 40 configure.log
    exit 1
  }
  touch build/ready
)

# Into a folder of the package's name. The machine's own lists know no sources, and stay as they are.
unpack_source() {
  local apt=$PWD/apt list
  rm -rf apt "$1" "$1"_*
  mkdir -p apt/{lists,cache/archives}/partial apt/sources
  for list in /etc/apt/sources.list /etc/apt/sources.list.d/*; do
    [ ! -f "$list" ] ||
      sed 's/^deb /deb-src /; s/^Types:.*/Types: deb-src/' "$list" >"apt/sources/${list##*/}"
  done
  cat >apt/apt.conf <<END
Dir::Etc::sourcelist "/dev/null";
Dir::Etc::sourceparts "$apt/sources";
Dir::State::lists "$apt/lists";
Dir::Cache "$apt/cache";
Acquire::Retries "3";
END
  {
    APT_CONFIG=$apt/apt.conf apt-get -qq update &&
      APT_CONFIG=$apt/apt.conf apt-get -qq source --download-only "$1" &&
      dpkg-source --no-check --extract "$1"_*.dsc "$1"
  } >source.log 2>&1 || {
    cat source.log
    return 1
  }
}
