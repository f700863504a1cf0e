// What the player sees while a zone is built: a picture, a tip, and how far it is.
#pragma once

// A download has a bar of its own.
void SetActiveWhileDownLoading(bool isShown);
