#pragma once

struct Caster;

// For its spell's "kingTime" all but the caster stand still under a veil.
void takeSpotlight(const Caster&);
