#pragma once

#ifdef __cplusplus
extern "C" {
#endif

// The red of a colour temperature, asked for by a program in C.
double RedOfKelvinInC(double kelvin);

#ifdef __cplusplus
}
#endif
