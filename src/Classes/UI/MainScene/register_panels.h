#pragma once

// The panels of the town and the pages of the account.
void registerPanels();
