import { UploadQueueMenu } from './UploadQueueMenu.tsx';
import { useUploadQueue } from './useUploadQueue.ts';

/** What of the user's own recordings is not in the cloud yet. */
export const RecordingUploadQueuePopover = () => <UploadQueueMenu {...useUploadQueue()} />;
