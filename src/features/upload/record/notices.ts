import { create } from 'zustand';
import type { CopyState } from './copy.ts';

/** A recording that waits on this device, as the notice and the upload queue show it. */
export interface RecordingUploadRecoveryItem {
  /** Of the copy, or of the file in the folder of the desktop shell. */
  recoveryId: string;
  /** It lies in that folder. */
  isDesktopFile?: boolean;
  durable: boolean;
  partial: boolean;
  filename: string;
  sizeBytes: number;
  createdAt: number;
  lastError?: string;
  segmentedLocalId?: string;
  requiresNewMomentConfirmation: boolean;
  progress?: number;
  state: CopyState;
  /** It is being sent as a whole. */
  uploading: boolean;
}

type Items = RecordingUploadRecoveryItem[];

/** What waits on this device for the signed-in user. */
export const useRecordingUploadRecoveryNotices = create(() => ({ items: [] as Items }));

const published: Record<'copies' | 'desktopFiles', Items> = { copies: [], desktopFiles: [] };

/** Whoever keeps some of it shows it here. */
export function publishItems(kind: keyof typeof published, items: Items): void {
  published[kind] = items;
  const { copies, desktopFiles } = published;
  useRecordingUploadRecoveryNotices.setState({ items: [...desktopFiles, ...copies] });
}
