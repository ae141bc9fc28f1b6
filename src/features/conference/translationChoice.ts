import { storedTexts } from '#base/stored.ts';
import { ownKey } from '#transport/session/userStorage.ts';

const choiceOf = (userId: number | string, conferenceId: number, sessionId: number) =>
  storedTexts(ownKey('translations', userId, `${conferenceId}:${sessionId}`));

/**
 * Returns the languages into which an organizer wants a session to be translated. The choice is stored on this device.
 */
export const readConferenceTranslationLanguages = (
  userId: number | string,
  conferenceId: number,
  sessionId: number,
): string[] =>
  choiceOf(userId, conferenceId, sessionId)
    .read()
    .filter((code) => code.trim() !== '');

export function writeConferenceTranslationLanguages(
  userId: number | string,
  conferenceId: number,
  sessionId: number,
  languages: string[],
): void {
  const choice = choiceOf(userId, conferenceId, sessionId);
  if (languages.length > 0) choice.write(languages);
  else choice.remove();
}
