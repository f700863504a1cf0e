// What a zone looks like from above.
#pragma once

#include "data/IES/IESClass.h"
#include "engine/Drawing/Picture.h"
#include "engine/Ui/Pictures.h"

namespace ClientLib {
class MapFogMetaData;
}

// Its own picture, or a photograph of its ground. Without a window nothing is seen.
void ShowZone(engine::Texture& texture, const IES::IESClass& zone);

// Dark where nobody has been yet, and thinner towards what is known.
Ref<engine::Picture> PaintFog(const ClientLib::MapFogMetaData& fog);
