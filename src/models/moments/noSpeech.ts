import { errorCode } from '#transport/failures/errors.ts';
import type { Moment } from './moment.ts';

/** Whether an error code means that a file contains nothing that can be played. */
export const isUnreadableCode = (code?: string): boolean => code === 'MOMENT_RECORDING_UNREADABLE';

/** Whether an error code means that a recording contains no speech. */
export const isNoSpeechCode = (code?: string): boolean =>
  code === 'MOMENT_TRANSCRIPTION_EMPTY' || code === 'ASR_RESPONSE_HAVE_NO_WORDS';

export const isNoSpeechFailure = ({ status, processing_error }: Moment): boolean =>
  status === 'failed' && isNoSpeechCode(processing_error?.code);

export const isNoSpeechError = (failure: unknown): boolean => isNoSpeechCode(errorCode(failure));
