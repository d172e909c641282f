#pragma once

#include <filesystem>
#include <string>

// Windows says that a library cannot be loaded, but not which of those that it needs is missing:
// this names that one, or the library itself when all others are there.
std::wstring WhatCannotBeLoaded(const std::filesystem::path& library);
