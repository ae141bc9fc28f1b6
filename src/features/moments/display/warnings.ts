import type { MomentWarning } from '#transport/failures/errorDetail.ts';

/** Why a moment came without a part that was asked for. */
export const MomentWarningCode = {
  INCLUDE_NOT_READY: 'VORLANE_INCLUDE_NOT_READY',
  INCLUDE_NOT_APPLICABLE: 'VORLANE_INCLUDE_NOT_APPLICABLE',
  RECORDING_UNAVAILABLE: 'VORLANE_RECORDING_UNAVAILABLE',
  /** Its device holds sound that nobody has written down yet. */
  RECORDING_INCOMPLETE: 'VORLANE_RECORDING_INCOMPLETE',
} as const;

export const hasWarning = (warnings: readonly MomentWarning[] = [], code: string): boolean =>
  warnings.some((warning) => warning.code === code);
