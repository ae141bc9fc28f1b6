import type { MomentRecording } from './recording.ts';

/** Whether the URL expires so soon that playing needs a new URL. */
export const isRecordingUrlExpiring = ({ expires_at = '' }: MomentRecording): boolean =>
  Date.parse(expires_at) - Date.now() <= 30_000;
