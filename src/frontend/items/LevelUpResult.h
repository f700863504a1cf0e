// What somebody or something is before a step up, and what it will be.
#pragma once

#include "base/Func.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

struct PartnerInfo;

struct LevelUpComparison {
  Str Title;
  struct Side {
    Str Level, Options;
  } Now, Next;
};

// Whether the partner is to rise by a rank, and the family item that it takes.
void AskToRankUp(const LevelUpComparison& comparison, const PartnerInfo& partner, const Str& question, Func<void()> yes,
                 Ptr<const IES::IESClass> item = nullptr, const Str& itemCount = "");
// To be read.
void ShowLevelUp(const LevelUpComparison& comparison, const IES::IESClass& item);
