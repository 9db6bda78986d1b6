#pragma once

// Fills the tables from the data files, in the order of the start. A broken file leaves its table empty, with a line in
// the log; the others go on.
void loadAllTemplates();

// What follows: the texts, the errors and the named constants.
void loadTexts();
