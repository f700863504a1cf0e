// Heroes who aren't in the field: those of the family, as the services tell of them.
#pragma once

#include "base/Str.h"
#include "data/IES/Fwd.h"

class Actor;
namespace WebGameService::Contracts::Models::Persistency {
struct SimplePcLoadInfo;
}

// How those of a job stand and hold their weapons; empty if any way will do.
Str FirstStanceName(const IES::IESClass& job);
// With his looks and all that he wears. False if nobody knows his job.
bool BuildHero(Actor& actor, const WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo& hero);
