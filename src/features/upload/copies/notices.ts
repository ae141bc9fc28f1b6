import { create } from 'zustand';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';

/**
 * Who has the next word on a recording: this device as soon as it can send it, the user, or somebody who has its audio
 * already: it is being sent in parts, or the service is putting these together.
 */
export type RecordingState =
  | 'WAITING_FOR_NETWORK'
  | 'ACTION_REQUIRED'
  | 'MULTIPART_UPLOADING'
  | 'CLOUD_PROCESSING';

/** A recording that waits on this device, as the notice and the upload queue show it. */
export interface RecordingUploadRecoveryItem {
  id: string;
  /** It lies in the folder of the desktop shell. */
  isDesktopFile?: boolean;
  durable: boolean;
  partial: boolean;
  filename: string;
  sizeBytes: number;
  createdAt: number;
  /** Why it waits, where its user is to know. */
  lastError?: string;
  requiresNewMomentConfirmation: boolean;
  progress?: number;
  state: RecordingState;
  /** It is being sent. */
  uploading: boolean;
}

type Items = RecordingUploadRecoveryItem[];

/** Whether its audio is with the service already, or goes there in parts. */
export const isWithService = ({ state }: Pick<RecordingUploadRecoveryItem, 'state'>): boolean =>
  state === 'MULTIPART_UPLOADING' || state === 'CLOUD_PROCESSING';

/** What waits on this device for the signed-in user. */
export const useRecordingUploadRecoveryNotices = create(() => ({ items: [] as Items }));

registerAppCallbacks({
  hasUnsentRecordings: () =>
    useRecordingUploadRecoveryNotices
      .getState()
      .items.some(({ state }) => state !== 'CLOUD_PROCESSING'),
});

/** Whether a recording goes to the service by itself, as long as its user stays signed in. */
export const isSomethingOnItsWay = (): boolean =>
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

/** Whoever keeps some of it shows it here. */
export function publishItems(kind: keyof typeof published, items: Items): void {
  if (items.length === 0 && published[kind].length === 0) return;
  published[kind] = items;
  const { recordings, desktopFiles } = published;
  useRecordingUploadRecoveryNotices.setState({ items: [...desktopFiles, ...recordings] });
}
