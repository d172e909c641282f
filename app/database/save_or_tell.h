#pragma once

#include <functional>

class Notices;

// Changes what is stored. When the disk refuses, all stays as it was and the person hears of it;
// the answer is false, and `who` stands in the log.
bool saveOrTell(Notices& notices, const char* who, const std::function<void()>& change);
