import { create } from 'zustand';
import type { CopyState } from './records.ts';

/** A copy as the notice and the upload queue show it. */
export interface RecordingUploadRecoveryItem {
  recoveryId: string;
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
  /** The copy itself is being sent. */
  uploading: boolean;
}

/** What waits on this device for the signed-in user. Only the recovery store writes it. */
export const useRecordingUploadRecoveryNotices = create(() => ({
  items: [] as RecordingUploadRecoveryItem[],
}));
