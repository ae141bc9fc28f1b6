import '#base/unbuilt.ts';

/** Tells of recordings that could not be filed in their project. */
export const RecordingProjectLinkNotice = (): null => null;
