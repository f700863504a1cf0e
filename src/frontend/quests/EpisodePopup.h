#pragma once

// Dialogues wait for its end. It is opened by EpisodePopup.
bool IsEpisodePopupOpen();
