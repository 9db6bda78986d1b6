#pragma once

// Lets every button be heard, and what the account tells of: something bought, signed, built. What a page sounds like
// when it opens is the row of tpl_sound.json that is named after its class.
void connectSounds();
