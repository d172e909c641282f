#include "steady_list_model.h"

#include "moc_steady_list_model.cpp"
