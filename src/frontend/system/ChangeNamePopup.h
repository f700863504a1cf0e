#pragma once

void ChangeNamePopup(bool isFamily);
