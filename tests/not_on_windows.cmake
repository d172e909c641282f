# All tests run for Windows as well, under Wine, but for these and the folders named `linux`.

set(not_on_windows
  ble/passers_by_test.cpp        # Linux tells how much memory was taken.
  ble/qt_ble_plugin_test.cpp     # BlueZ is Linux's Bluetooth.
  end_to_end/vantrel_test.cpp    # Its eyes and hands are Linux's; end_to_end/windows_test.cpp has others.
  firmware/qr_code_test.cpp      # A program of Linux reads the code.
  platform/whole_file_test.cpp   # Windows can't pretend that the disk is full.
  scenes/thumbnail_memory_test.cpp)  # Linux tells how much memory was taken.

# What Wine lacks, as filters of GoogleTest.
set(not_under_wine
  # Shaders: faces and glows are missing in the pictures.
  Gallery.LooksAsItDid* Pointer.LightsUpOnlyWhatAnswersAClick
  EmptyHomeTest.TheGlowOfTheFirstLightComesSoftly
  PickerScenesTest.OnlyTheCardOfTheLightStaysBrightWhileItIsDimmed
  HomePageTest.WhatStandsOnTheColorsOfLightsCanBeRead
  Gallery.NamesCanBeReadAtEveryMomentOfAMovingScene
  RemotePicture.AScenesPhotoStandsUprightAndNothingShinesThroughIt
  PhotoSceneTest.AnEditedPhotoIsShownAsItIsNow
  InAllLanguages/EveryPage.*  # The fonts of Windows. Wine's are wider, so that texts are cut.
  InLanguagesWithLongWords/EveryPageInLargeLetters.*
  NextTrigger.*          # A TZ that understands "Europe/Berlin".
  # Wine sometimes gives things their room only after the keyboard has reached them.
  ByKeyboard.WhatHasTheFocusIsInSight
  # It takes minutes for a thousand broken updates, so it gets an eighth of them.
  AThousand/BrokenUpdates.*/1 AThousand/BrokenUpdates.*/2 AThousand/BrokenUpdates.*/3
  AThousand/BrokenUpdates.*/4 AThousand/BrokenUpdates.*/5 AThousand/BrokenUpdates.*/6
  AThousand/BrokenUpdates.*/7)
