// What the player sees while a zone is built: a picture, a tip, and how far it is.
#pragma once

// A download has a bar of its own.
void SetActiveWhileDownLoading(bool isShown);

// How far the player is in the story by now, for the tip. Before he goes to another zone.
void CaptureLoadingTipInfo();
