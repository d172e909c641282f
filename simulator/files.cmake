target_sources(simulator PRIVATE crc8.cpp crc8.h)
