list(APPEND APP_CPP
  wheel/color_draft.cpp wheel/color_draft.h
  wheel/color_write_back_coordinator.cpp wheel/color_write_back_coordinator.h
  wheel/color_write_session.cpp wheel/color_write_session.h
  wheel/draft_write_back.cpp wheel/draft_write_back.h
  wheel/temperature_write_back.cpp wheel/temperature_write_back.h)
