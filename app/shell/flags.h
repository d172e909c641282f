#pragma once

#include "preferences.h"

// Whether the person has agreed to the privacy policy.
class ConsentFlag {
 public:
  explicit ConsentFlag(Preferences& preferences) : preferences_(preferences) {}

  void load();
  bool isAgreed() const { return agreed_; }
  void saveAgreed();

 private:
  Preferences& preferences_;
  bool agreed_ = false;
};
