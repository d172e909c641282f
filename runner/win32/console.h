#pragma once

// Lets a developer see what the program prints: in the console that started it, or, under a
// debugger that shows none, in a new one.
void ShowOutputToDeveloper();
