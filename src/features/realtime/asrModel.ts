import type { TranscriptionModeChoice } from '#features/recorderState/state.ts';

/** A speech recognition model that the service keeps ready for the next recording of this account. */
export interface AsrModelReservation {
  mode: TranscriptionModeChoice;
  accountId: string;
  /** Empty if the service doesn't name its model. */
  modelName: string;
  displayName: string;
  defaultModel: boolean;
  /** In milliseconds since the epoch. */
  expiresAt?: number;
}

/** The event that makes the client reserve a model. */
export type AsrModelTrigger = 'page' | 'mode' | 'visible' | 'finished' | 'start';
