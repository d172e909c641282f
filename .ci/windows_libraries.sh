# What the application needs on Windows, from Debian's sources: of Qt's base what the tests use, and
# SQLite and libzip, which cmake/without_pages.cmake compiles.
#   windows_libraries FOLDER   puts them into FOLDER/libraries. Unless they are complete, the whole
#                              folder begins anew.
windows_libraries() (
  [ ! -f "$1/libraries/complete" ] || exit 0
  echo "Building Qt for Windows, which is kept."
  local toolchain=$PWD/cmake/windows.cmake feature options=()
  rm -rf "$1"
  mkdir -p "$1/libraries"
  cd "$1/libraries"
  quietly unpack_sources qt6-base sqlite3 libzip
  (cd sqlite3 && quietly ./configure && quietly make sqlite3.c)

  # Debian's package lacks the source of tablets. The others are left out because nothing uses them.
  for feature in tabletevent sql dbus printsupport widgets vulkan zstd system_zlib pkg_config; do
    options+=("-DFEATURE_$feature=OFF")
  done
  # Installed where it is built, it needs no installation. A type of build that nobody knows has no
  # optimisation, which takes half the time.
  quietly cmake -S qt6-base -B qt -G Ninja -DCMAKE_TOOLCHAIN_FILE="$toolchain" \
    -DCMAKE_INSTALL_PREFIX="$PWD/qt" -DCMAKE_BUILD_TYPE=Plain -DBUILD_WITH_PCH=OFF \
    -DCMAKE_{EXE,SHARED,MODULE}_LINKER_FLAGS= -DCMAKE_{C,CXX}_COMPILER_LAUNCHER=ccache \
    -DQT_HOST_PATH=/usr -DQT_HOST_PATH_CMAKE_DIR="/usr/lib/$(gcc -print-multiarch)/cmake" \
    -DQT_BUILD_{TOOLS_WHEN_CROSSCOMPILING,EXAMPLES,TESTS}=OFF \
    -DINPUT_opengl=no "${options[@]}"
  quietly ninja -C qt -j "$jobs" Core Concurrent Network Gui Test QJpegPlugin \
    QMinimalIntegrationPlugin
  touch complete
)

# Shows what a command says only when it fails.
quietly() {
  local said
  said=$("$@" 2>&1) || {
    tail -n 40 <<<"$said"
    return 1
  }
}

# Each into a folder of its name. The machine's own lists know no sources, and stay as they are.
unpack_sources() {
  local apt=$PWD/apt list package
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
  export APT_CONFIG=$apt/apt.conf
  apt-get -qq update && apt-get -qq source --download-only "$@" || return 1
  for package; do
    dpkg-source --no-check --extract "$package"_*.dsc "$package" || return 1
  done
}
