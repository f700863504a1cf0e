// Live objects out of one line of text.
#pragma once

#include "data/IES/IESObject.h"

namespace Tests {

// "PC:Warrior Level=1 MPType=Mana": the row's table, its name, which may be left out, and its properties.
Ref<IES::IESObject> Object(std::string_view text);

}  // namespace Tests
