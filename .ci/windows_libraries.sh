# What the application's own code needs on Windows, built from Debian's sources: Qt's base, SQLite
# and libzip. They are kept, so only the first run of `./test --windows-app` takes long.

# Downloads and unpacks the sources of these packages. The machine's own lists have none and stay
# as they are.
unpack_sources() {
  local apt=$PWD/apt list package
  mkdir -p "$apt"/{lists,cache/archives}/partial "$apt/sources"
  for list in /etc/apt/sources.list /etc/apt/sources.list.d/*; do
    [ ! -f "$list" ] ||
      sed 's/^deb /deb-src /; s/^Types:.*/Types: deb-src/' "$list" >"$apt/sources/${list##*/}"
  done
  cat >"$apt/apt.conf" <<END
Dir::Etc::sourcelist "/dev/null";
Dir::Etc::sourceparts "$apt/sources";
Dir::State::lists "$apt/lists";
Dir::Cache "$apt/cache";
Acquire::Retries "3";
END
  (
    export APT_CONFIG=$apt/apt.conf
    apt-get -qq update
    apt-get -qq source --download-only "$@"
  ) 2>apt.log || {
    cat apt.log
    return 1
  }
  for package; do
    rm -rf "$package"
    dpkg-source --no-check --extract "$package"_*.dsc "$package" >"$package.log" 2>&1
  done
}

# cross_build SOURCE [CMAKE OPTIONS]
cross_build() {
  local source=$1
  shift
  cmake -S "$source" -B "$source/build" -G Ninja -DCMAKE_BUILD_TYPE=Release \
    -DCMAKE_TOOLCHAIN_FILE="$project/cmake/windows.cmake" -DCMAKE_INSTALL_PREFIX="$libraries" \
    -DCMAKE_{C,CXX}_COMPILER_LAUNCHER=ccache "${shared_runtime[@]}" "$@" >"$source.log" 2>&1 &&
    ninja -C "$source/build" -j "$jobs" install >>"$source.log" 2>&1 || {
    tail -n 40 "$source.log"
    return 1
  }
}

build_qt() {
  local feature options=()
  # Debian's package lacks the source of tablets. The others are left out because nothing uses them.
  for feature in tabletevent sql dbus printsupport widgets vulkan zstd system_zlib pkg_config \
    direct2d tuiotouch; do
    options+=("-DFEATURE_$feature=OFF")
  done
  # Half the time, and the tests don't notice.
  sed -i 's/"-O[23s]"/"-O0"/' qt6-base/cmake/QtCompilerOptimization.cmake
  # Or the compiler cache would pass over all that has precompiled headers.
  export CCACHE_DEPEND=1
  export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
  cross_build qt6-base "${options[@]}" -DINPUT_opengl=no -DFEATURE_precompile_header=ON \
    -DQT_HOST_PATH=/usr -DQT_HOST_PATH_CMAKE_DIR="/usr/lib/$(gcc -print-multiarch)/cmake" \
    -DQT_BUILD_{TOOLS_WHEN_CROSSCOMPILING,EXAMPLES,TESTS}=OFF
}

build_sqlite() (
  cd sqlite3
  { ./configure && make sqlite3.c; } >../sqlite3.log 2>&1
  mkdir -p "$libraries"/{include,lib}
  x86_64-w64-mingw32-gcc-posix -O2 -c sqlite3.c
  x86_64-w64-mingw32-ar rcs "$libraries/lib/libsqlite3.a" sqlite3.o
  cp sqlite3.h "$libraries/include"
)

build_libzip() {
  cross_build libzip -DENABLE_{COMMONCRYPTO,GNUTLS,MBEDTLS,OPENSSL,BZIP2,LZMA}=OFF \
    -DBUILD_{TOOLS,REGRESS,EXAMPLES,DOC}=OFF
}

# Builds them into this folder, unless they are there.
windows_libraries() (
  project=$PWD
  libraries=$PWD/$1
  [ ! -f "$libraries/complete" ] || exit 0
  echo "Building Qt for Windows. That takes a while, but only once."
  mkdir -p "$1.sources"
  cd "$1.sources"
  unpack_sources sqlite3 libzip qt6-base
  build_sqlite
  build_libzip
  build_qt
  touch "$libraries/complete"
  cd "$project"
  rm -rf "$1.sources"
)

# Programs that use Qt's libraries share the compiler's with them.
shared_runtime=(-DCMAKE_{EXE,SHARED,MODULE}_LINKER_FLAGS=)
