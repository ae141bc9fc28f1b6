import '#base/unbuilt.ts';

/** What of the user's recordings is not in the cloud yet. */
export const RecordingUploadQueuePopover = (): null => null;
