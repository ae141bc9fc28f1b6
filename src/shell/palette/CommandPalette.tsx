import '#unbuilt.ts';

/** Finds threads, projects, moments, pages and commands; owns the shortcuts of the workspace. */
export const CommandPalette = (): null => null;
