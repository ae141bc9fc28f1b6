import type { MomentRecording } from './recording.ts';

/** Whether the address stops working too soon to begin with it. */
export const isRecordingUrlExpiring = ({ expires_at = '' }: MomentRecording): boolean =>
  Date.parse(expires_at) - Date.now() <= 30_000;
