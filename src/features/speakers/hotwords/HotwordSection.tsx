import '#base/unbuilt.ts';

/** The words of the user's own that speech recognition knows, where the service offers them. */
export const HotwordSection = (): null => null;
