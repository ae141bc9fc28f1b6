import { isRecord } from '#base/isRecord.ts';
import { storedKeys, storedRecord, storedText } from '#base/stored.ts';

const unsavedWords = 'vorlane.unsavedWords';
const unsentQuestions = 'vorlane.chatDrafts';

/** What users write and say of people waits on the device under these names, each followed by the user's id. */
const names = [
  unsavedWords,
  unsentQuestions,
  'vorlane.chatMeetings',
  'vorlane.voiceprint-flow',
  'vorlane.voiceprint-target',
];

/** These wait no longer than their tab lasts. */
const namesInTab = [
  'vorlane.ui2.noteDraft',
  'vorlane.noteAttempts',
  'vorlane.binding_code',
  'vorlane.onboardingAnswers',
  'vorlane.colleagueMoments',
  unsentQuestions,
];

const longestWait = 30 * 24 * 60 * 60 * 1000;

/** When each of them was first seen, whoever's it is. */
const seen = storedRecord('vorlane.ownRecordsSeen', (stored) =>
  isRecord(stored) ? (stored as Record<string, number>) : {},
);

const keysOf = (name: string, userId: number): string[] => storedKeys(`${name}.${userId}.`);

export const hasUnsavedWords = (userId: number): boolean =>
  [unsavedWords, unsentQuestions].some((name) => keysOf(name, userId).length > 0);

/** For a user who signs out, and may leave the device to somebody else. */
export function forgetOwnRecords(userId: number): void {
  for (const key of names.flatMap((name) => keysOf(name, userId))) storedText(key).remove();
  for (const name of namesInTab)
    storedText(`${name}.${userId}`, () => window.sessionStorage).remove();
}

/** Nobody has come back for them. */
export function forgetExpiredRecords(): void {
  // Questions once waited under one name for all users.
  storedText('vorlane.chat.drafts').remove();
  const known = seen.read();
  const now = Date.now();
  const waiting = names
    .flatMap((name) => storedKeys(`${name}.`))
    .map((key) => [key, known[key] ?? now] as const);
  const isExpired = ([, since]: (typeof waiting)[number]) => now - since > longestWait;
  for (const [key] of waiting.filter(isExpired)) storedText(key).remove();
  seen.write(Object.fromEntries(waiting.filter((each) => !isExpired(each))));
}
