// Name constants from one listing: NAMES(A, B) makes A and B, each with its own
// name as the text; NAME(A, "a") makes one with another text. Names.cpp defines
// them all, before other static objects are made, so that those may use them.
#pragma once

#include "base/Sym.h"

#ifndef DEFINE_NAMES
#define NAMES(...) extern const Sym __VA_ARGS__
#define NAME(name, text) extern const Sym name
#endif
