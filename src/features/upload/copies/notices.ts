import { create } from 'zustand';

/** What the user sees of the upload of a recording that isn't in its moment yet. */
export type UploadStatus =
  /** The upload will start by itself. */
  | 'waiting'
  /** The upload has made no progress for a while. The next attempt starts by itself. */
  | 'delayed'
  /** The upload has failed, and the user can try again. */
  | 'failed'
  /** The user has to decide whether the recording becomes a new moment. */
  | 'question'
  /** The whole file is being uploaded in parts. */
  | 'inParts'
  /** The service has all parts, and is joining them. */
  | 'processing';

/** Waiting recording, as shown in the notice and in the upload queue. */
export interface RecordingUploadRecoveryItem {
  id: string;
  /** Whether the recording is in the folder of the desktop shell. */
  isDesktopFile?: boolean;
  durable: boolean;
  filename: string;
  sizeBytes: number;
  createdAt: number;
  /** Message for the user that explains the status, if there is one. */
  lastError?: string;
  requiresNewMomentConfirmation: boolean;
  progress?: number;
  status: UploadStatus;
  /** Whether an attempt is running now. */
  uploading: boolean;
}

type Items = RecordingUploadRecoveryItem[];

/** Whether the service has the audio, or is receiving its parts. */
export const isWithService = (status: UploadStatus): boolean =>
  status === 'inParts' || status === 'processing';

/** Whether the user can do something to get the recording uploaded. */
export const hasProblem = (status: UploadStatus): boolean =>
  status === 'question' || status === 'failed' || status === 'delayed';

/** Recordings of the signed-in user that are waiting on this device. */
export const useRecordingUploadRecoveryNotices = create(() => ({ items: [] as Items }));

const goesOnByItself = ({ status, uploading }: RecordingUploadRecoveryItem): boolean =>
  uploading || status === 'waiting' || status === 'delayed' || status === 'inParts';

/** Whether any recording will be uploaded without the user's help. */
export const isAnyUploadPending = (): boolean =>
  useRecordingUploadRecoveryNotices.getState().items.some(goesOnByItself);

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
