import type { MomentWarning } from '#transport/failures/errorDetail.ts';

/** Reasons why the service left out a requested part of a moment. */
export const MomentWarningCode = {
  INCLUDE_NOT_READY: 'VORLANE_INCLUDE_NOT_READY',
  INCLUDE_NOT_APPLICABLE: 'VORLANE_INCLUDE_NOT_APPLICABLE',
  RECORDING_UNAVAILABLE: 'VORLANE_RECORDING_UNAVAILABLE',
  /** The device that made the recording still has sound that hasn't been transcribed. */
  RECORDING_INCOMPLETE: 'VORLANE_RECORDING_INCOMPLETE',
} as const;

export const hasWarning = (warnings: readonly MomentWarning[] = [], code: string): boolean =>
  warnings.some((warning) => warning.code === code);
