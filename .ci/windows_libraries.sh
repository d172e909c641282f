# What the application needs on Windows: Qt and other libraries, from the sources of Debian 13.
# Debian 12 no longer has all of its own.
#   windows_libraries FOLDER   puts them into FOLDER/libraries. Unless they are complete, the whole
#                              folder begins anew.
windows_libraries() (
  [ ! -f "$1/libraries/complete" ] || exit 0
  echo "Building Qt for Windows, which is kept."
  local toolchain=$PWD/cmake/windows.cmake feature options=()
  rm -rf "$1"
  mkdir -p "$1/libraries/sources"
  cd "$1/libraries"
  list_debian_13
  host_tools
  quietly unpack_sources qt6-{base,shadertools,svg,imageformats,declarative,connectivity} \
    qcoro sqlite3 libzip qrencode
  # Qt wants them newer than Debian 12's compiler brings them.
  cp host/usr/share/mingw-w64/include/uiautomation*.h sources/qt6-base/src/plugins/platforms/windows
  (cd sources/sqlite3 && quietly ./configure && quietly make sqlite3.c)

  # GCC 12 for Windows fails with the first, and Debian's package lacks the source of tablets. The
  # others are left out because nothing uses them.
  for feature in stack_clash_protection tabletevent stack_protector sql dbus printsupport vulkan \
    zstd system_zlib pkg_config; do
    options+=("-DFEATURE_$feature=OFF")
  done
  # Installed where it is built, it needs no installation. A type of build that nobody knows has no
  # optimisation, which takes half the time. The map keeps this folder's name out of the results, or
  # the compiler cache would find none of them for another clone.
  quietly cmake -S ../../cmake/qt -B qt -G Ninja -DSOURCES="$PWD/sources" \
    -DCMAKE_TOOLCHAIN_FILE="$toolchain" -DCMAKE_INSTALL_PREFIX="$PWD/qt/qtbase" \
    -DCMAKE_BUILD_TYPE=Plain -DBUILD_WITH_PCH=OFF -DQT_UNITY_BUILD=ON \
    -DCMAKE_{EXE,SHARED,MODULE}_LINKER_FLAGS= -DCMAKE_{C,CXX}_COMPILER_LAUNCHER=ccache \
    -DCMAKE_{C,CXX}_FLAGS="-fmacro-prefix-map=$PWD/=" \
    -DQT_HOST_PATH="$PWD/host/usr" \
    -DQT_HOST_PATH_CMAKE_DIR="$PWD/host/usr/lib/$(gcc -print-multiarch)/cmake" \
    -DQT_BUILD_{TOOLS_WHEN_CROSSCOMPILING,EXAMPLES,TESTS}=OFF -DINPUT_opengl=no "${options[@]}"
  # Its headers lead to others by this folder's name, too: from now on by ../../.. instead.
  quietly ninja -C qt -j "$jobs" sync_headers
  grep -rlZ "#include \"$PWD/" qt |
    xargs -0 perl -i -pe 's|"\Q$ENV{PWD}\E/|"\"" . "../" x ($ARGV =~ tr:/::)|e'
  quietly ninja -C qt -j "$jobs" Concurrent Test Widgets Bluetooth \
    Q{Windows,Offscreen}IntegrationPlugin Q{Jpeg,Gif,Svg,Webp,SchannelBackend}Plugin quickwindow \
    {qml,models,workerscript,qtquick2,qquicklayouts,qtquicktemplates2}plugin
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

# The machine's own lists know only Debian 12, and stay as they are. APT_CONFIG is only ever set for
# a single command that downloads: an installation would go into this machine.
list_debian_13() {
  local apt=$PWD/apt list
  mkdir -p apt/{lists,cache/archives}/partial apt/sources
  for list in /etc/apt/sources.list /etc/apt/sources.list.d/*; do
    [ ! -f "$list" ] || sed 's/bookworm/trixie/g; s/^Types:.*/Types: deb deb-src/
      s/^deb \(.*\)/&\ndeb-src \1/' "$list" >"apt/sources/${list##*/}"
  done
  cat >apt/apt.conf <<END
Dir::Etc::sourcelist "/dev/null";
Dir::Etc::sourceparts "$apt/sources";
Dir::State::lists "$apt/lists";
Dir::Cache "$apt/cache";
Acquire::Retries "3";
END
  # Lists of others than Debian may have nothing for it.
  APT_CONFIG=$apt/apt.conf apt-get -qq update || true
}

# Qt is built with tools of its own version. Debian 13 has them, and they need its C library.
host_tools() {
  local package tool libraries=$PWD/host/usr/lib/$(gcc -print-multiarch)
  mkdir packages
  (cd packages && APT_CONFIG=../apt/apt.conf quietly apt-get -qq download \
    qt6-{base,declarative}-dev{,-tools} qt6-shader{-baker,tools-dev} qmake6{,-bin} \
    libqt6{core6t64,dbus6,gui6,network6,qml6,qmlcompiler6,shadertools6} \
    libc6 libgcc-s1 libstdc++6 libicu76 mingw-w64-common)
  for package in packages/*.deb; do dpkg-deb --extract "$package" host; done
  for tool in host/usr/lib/qt6/{bin,libexec}/*; do
    patchelf --set-interpreter "$libraries/ld-linux-x86-64.so.2" --force-rpath \
      --set-rpath "$libraries" "$tool" 2>/dev/null || true  # Some are scripts.
  done
}

# Each into a folder of its name.
unpack_sources() (
  cd sources
  APT_CONFIG=../apt/apt.conf apt-get -qq source --download-only "$@" || return 1
  for package; do
    dpkg-source --no-check --extract "$package"_*.dsc "$package" || return 1
  done
)
