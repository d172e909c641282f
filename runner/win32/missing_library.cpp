#include "missing_library.h"

#include <windows.h>

#include <dbghelp.h>

#include <vector>

namespace {

// The libraries that a library is linked with. None when it isn't there.
std::vector<std::filesystem::path> NeededBy(const std::filesystem::path& library) {
  const HMODULE image = LoadLibraryExW(
      library.c_str(), nullptr, LOAD_LIBRARY_AS_IMAGE_RESOURCE | LOAD_LIBRARY_SEARCH_DEFAULT_DIRS);
  if (!image) return {};
  const uintptr_t start =
      reinterpret_cast<uintptr_t>(image) & ~uintptr_t(3);  // Two bits are flags.
  ULONG size = 0;
  const auto* entry = static_cast<const IMAGE_IMPORT_DESCRIPTOR*>(ImageDirectoryEntryToData(
      reinterpret_cast<void*>(start), TRUE, IMAGE_DIRECTORY_ENTRY_IMPORT, &size));
  std::vector<std::filesystem::path> names;
  for (; entry && entry->Name; ++entry) {
    names.emplace_back(reinterpret_cast<const char*>(start + entry->Name));
  }
  FreeLibrary(image);
  return names;
}

}  // namespace

std::wstring WhatCannotBeLoaded(const std::filesystem::path& library) {
  for (const std::filesystem::path& needed : NeededBy(library)) {
    if (!LoadLibraryExW(needed.c_str(), nullptr, LOAD_LIBRARY_SEARCH_DEFAULT_DIRS)) {
      return WhatCannotBeLoaded(needed);
    }
  }
  return library.filename().wstring();
}
