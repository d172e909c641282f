#include "recovered/palette_roles.h"

#include <algorithm>
#include <functional>
#include <initializer_list>

#include "recovered/color_scores.h"

namespace hue_recovered {
namespace {

// The best of the bins that are not taken; the first of equal ones.
int BestOf(const Bins& bins, const std::function<double(const Bin&)>& score,
           std::initializer_list<int> taken = {}) {
  int best = -1;
  for (int i = 0; i < static_cast<int>(bins.size()); ++i) {
    const bool isTaken = std::find(taken.begin(), taken.end(), i) != taken.end();
    if (!isTaken && (best < 0 || score(bins[i]) > score(bins[best]))) best = i;
  }
  return best;
}

}  // namespace

Selection AssignPaletteRoles(Bins bins) {
  if (bins.size() != 5) return {};
  const int cool = BestOf(bins, CoolScore);
  int warm = BestOf(bins, WarmScore);
  if (warm == cool) {
    // The cool end stays; the warm one moves as far away as it can.
    warm = BestOf(bins, [&](const Bin& bin) { return PaletteDistance(bin, bins[cool]); }, {cool});
  }
  int bridge = BestOf(bins, WarmCoolLiftBias);
  if (bridge == warm || bridge == cool) bridge = BestOf(bins, WarmCoolLiftBias, {warm, cool});
  const int second = BestOf(bins, WarmScore, {warm, cool, bridge});
  const int last = BestOf(bins, WarmScore, {warm, cool, bridge, second});

  Selection selection;
  selection.roles.resize(5);
  selection.roles[warm] = PaletteRole::FirstEnd;
  selection.roles[second] = PaletteRole::FirstStep;
  selection.roles[bridge] = PaletteRole::Middle;
  selection.roles[last] = IsStrongOrange(bins[last]) ? PaletteRole::Accent : PaletteRole::LastStep;
  selection.roles[cool] = PaletteRole::LastEnd;
  selection.bins = std::move(bins);
  return selection;
}

}  // namespace hue_recovered
