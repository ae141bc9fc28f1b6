import '#unbuilt.ts';

export interface SkinsEntryRowProps {
  collapsed?: boolean;
}

/** The way to the appearance settings. */
export const SkinsEntryRow = (_props: SkinsEntryRowProps): null => null;
