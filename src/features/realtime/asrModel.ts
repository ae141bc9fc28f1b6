import type { TranscriptionModeChoice } from '#features/recorderState/state.ts';

/** A speech recognition model that the service keeps warm for the next recording of this account. */
export interface AsrModelReservation {
  mode: TranscriptionModeChoice;
  accountId: string;
  /** Empty when the service names none. */
  modelName: string;
  displayName: string;
  defaultModel: boolean;
  /** In milliseconds since the epoch. */
  expiresAt?: number;
}

/** What makes the application ask for a model. */
export type AsrModelTrigger = 'page' | 'mode' | 'visible' | 'finished' | 'start';
