import { create } from 'zustand';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';

/**
 * State of a recording that isn't in its moment yet. WAITING_FOR_NETWORK: the upload will start by itself.
 * ACTION_REQUIRED: the user has to decide. MULTIPART_UPLOADING: the parts are being uploaded. CLOUD_PROCESSING: the
 * service has all parts, and is joining them.
 */
export type RecordingState =
  | 'WAITING_FOR_NETWORK'
  | 'ACTION_REQUIRED'
  | 'MULTIPART_UPLOADING'
  | 'CLOUD_PROCESSING';

/** Waiting recording, as shown in the notice and in the upload queue. */
export interface RecordingUploadRecoveryItem {
  id: string;
  /** Whether the recording is in the folder of the desktop shell. */
  isDesktopFile?: boolean;
  durable: boolean;
  partial: boolean;
  filename: string;
  sizeBytes: number;
  createdAt: number;
  /** Reason why the recording waits. Undefined if the user doesn't need to know. */
  lastError?: string;
  requiresNewMomentConfirmation: boolean;
  progress?: number;
  state: RecordingState;
  uploading: boolean;
}

type Items = RecordingUploadRecoveryItem[];

/** Whether the service has the audio, or is receiving its parts. */
export const isWithService = ({ state }: Pick<RecordingUploadRecoveryItem, 'state'>): boolean =>
  state === 'MULTIPART_UPLOADING' || state === 'CLOUD_PROCESSING';

/** Recordings of the signed-in user that are waiting on this device. */
export const useRecordingUploadRecoveryNotices = create(() => ({ items: [] as Items }));

registerAppCallbacks({
  hasUnsentRecordings: () =>
    useRecordingUploadRecoveryNotices
      .getState()
      .items.some(({ state }) => state !== 'CLOUD_PROCESSING'),
});

/** Whether any recording will be uploaded without the user's help. */
export const isAnyUploadPending = (): boolean =>
  useRecordingUploadRecoveryNotices
    .getState()
    .items.some(
      ({ state, uploading }) =>
        uploading || state === 'WAITING_FOR_NETWORK' || state === 'MULTIPART_UPLOADING',
    );

const published: Record<'recordings' | 'desktopFiles', Items> = {
  recordings: [],
  desktopFiles: [],
};

/** Replaces the list of waiting recordings of one kind. */
export function publishItems(kind: keyof typeof published, items: Items): void {
  if (items.length === 0 && published[kind].length === 0) return;
  published[kind] = items;
  const { recordings, desktopFiles } = published;
  useRecordingUploadRecoveryNotices.setState({ items: [...desktopFiles, ...recordings] });
}
