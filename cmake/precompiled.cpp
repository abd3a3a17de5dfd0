// Carries the precompiled header that every unit shares.
