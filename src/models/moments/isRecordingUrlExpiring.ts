import type { MomentRecording } from './recording.ts';

/** Whether the URL expires too soon for playing the recording. */
export const isRecordingUrlExpiring = ({ expires_at = '' }: MomentRecording): boolean =>
  Date.parse(expires_at) - Date.now() <= 30_000;
