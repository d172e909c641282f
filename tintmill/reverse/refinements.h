#pragma once

#include <cstddef>
#include <vector>

#include "palette/palette_role.h"
#include "reverse/selection_support.h"

// Passes that polish a palette. Each is made for one kind of picture and changes nothing when it
// meets another. Colours that a pass rewrites have weight 0.
namespace hue_reverse {

using hue_palette::PaletteRole;
using PaletteRoles = std::vector<PaletteRole>;

// Only five colours have roles.
PaletteRoles DefaultPaletteRoles(std::size_t count);

// The colours, the bin behind each, and the role of each; no roles where none apply.
struct PickedPalette {
  Palette colors;
  Bins bins;
  PaletteRoles roles;
};

// Before the colours are made of the bins:

// Gives up a red for the picture's yellow where reds and blues stand alone.
void InsertYellowBridge(Bins& selection, const Bins& sources);
// Puts a pale warm colour of the picture between blues and yellow-greens.
void RefineObservedBridge(Bins& selection, const SourceSummary& sources);
// Two blues, a soft red, an orange and a yellow, when the picture has them all. True when it has.
bool SelectSplitSources(Bins& selection, const Bins& sources);

// After it:

// Turns three warm and two cool colours round: cool, cool, bridge, warm, warm. True when it did.
bool ReorderStructuredCoolFirst(PickedPalette& palette, const SourceSummary& sources);
// Shows the yellow-greens of a picture that is full of them.
void RepresentDominantFamily(PickedPalette& palette, const Bins& sources);
// Sorts two cool colours, a soft red, an orange and a yellow into this order and gives them their
// roles. True when the palette has them.
bool ReorderSplitTail(PickedPalette& palette);
// Makes the accent the most vivid orange that the picture has.
void RepresentRoleSource(PickedPalette& palette, const Bins& sources);
// Spreads a palette that crowds into one family of hues over all of the family.
void CompletePickedCorridor(PickedPalette& palette, const Bins& sources);

}  // namespace hue_reverse
