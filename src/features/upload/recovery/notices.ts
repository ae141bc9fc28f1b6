import { create } from 'zustand';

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
  /** It goes on by itself with the network. */
  waitsForNetwork: boolean;
  /** Nothing is asked of the user. */
  automatic: boolean;
  uploading: boolean;
  cloudProcessing: boolean;
  multipartUploading: boolean;
}

/** What waits on this device for the signed-in user. Only the recovery store writes it. */
export const useRecordingUploadRecoveryNotices = create(() => ({
  items: [] as RecordingUploadRecoveryItem[],
}));
