// Where cutscenes stand in the game's data.
#pragma once

#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace MovieToolGlobalUtill {

// Null, with a line in the log, if there is no such one.
Ref<IES::IESTable> GetMovieTable(const Str& movie);
// The first row of "ActorPresetList" that stands for an actor of that number; null if none does.
Ptr<IES::IESClass> ContainActorIESClassByConvertId(int32_t convertId);
// The zone in which a cutscene plays; null if nobody says.
Ptr<IES::IESClass> GetZone(const Str& movie);

}  // namespace MovieToolGlobalUtill
