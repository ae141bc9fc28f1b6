import { UploadQueueMenu } from './UploadQueueMenu.tsx';
import { useUploadQueue } from './useUploadQueue.ts';

/** Shows which of the user's recordings aren't uploaded yet. */
export const RecordingUploadQueuePopover = () => <UploadQueueMenu {...useUploadQueue()} />;
