// Heroes who aren't in the field: those of the family, as the services tell of them.
#pragma once

class Actor;
namespace WebGameService::Contracts::Models::Persistency {
struct SimplePcLoadInfo;
}

// With his looks and all that he wears. False if nobody knows his job.
bool BuildHero(Actor& actor, const WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo& hero);
