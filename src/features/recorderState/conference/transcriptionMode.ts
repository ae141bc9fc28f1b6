/*
 * Stores the transcription mode per user and session, where 'diarized' is saved as the absence of
 * an entry; a read without a stored value hands an empty string to
 * realtimeTranscriptionModeChoice.
 */
import { userText } from '#transport/session/userStorage.ts';
import type { TranscriptionModeChoice } from '../state.ts';
import { realtimeTranscriptionModeChoice } from '../transcriptionMode.ts';

/**
 * Conference 12 with session 34 gives "12:34"; the colon keeps it apart from conference 1 with
 * session 234.
 */
const modeOf = (userId: number, conferenceId: number, sessionId: number) =>
  userText('transcriptionModes', { userId, part: `${conferenceId}:${sessionId}` });

export const readConferenceTranscriptionMode = (
  userId: number,
  conferenceId: number,
  sessionId: number,
): TranscriptionModeChoice =>
  realtimeTranscriptionModeChoice(modeOf(userId, conferenceId, sessionId).read() ?? '');

export function saveConferenceTranscriptionMode(
  userId: number,
  conferenceId: number,
  sessionId: number,
  mode: TranscriptionModeChoice,
): void {
  const stored = modeOf(userId, conferenceId, sessionId);
  if (mode === 'diarized') stored.remove();
  else stored.write(mode);
}
