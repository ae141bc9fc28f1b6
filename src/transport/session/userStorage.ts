import { apiBaseUrl, buildConfig } from '#base/buildConfig.ts';
import { isRecord } from '#base/isRecord.ts';
import { hasLastingTabs } from '#hosts/facts.ts';
import { recordIn, storedKeys, storedRecord, storedText, type StoredText } from '#base/stored.ts';
import { impersonatedUserId, currentUserId } from './currentUser.ts';
import { impersonationKeys, impersonationText } from './storedImpersonation.ts';
import { lastingToken } from './lastingToken.ts';
import { windowToken } from './windowToken.ts';

interface Kept {
  /** The beginning of the keys. The user's id follows, and then the name of the part if there are several. */
  key: string;
  /** Set for data that the user finds again at the next sign-in. All other data is removed at the sign-out. */
  outlastsSignOut?: true;
  /** Set for data that is removed if the user doesn't return within a month. */
  expires?: true;
  /**
   * Set for data that belongs to one tab. If the system may close tabs by itself, the data is stored for the whole
   * device instead.
   */
  ofTab?: true;
}

const service = apiBaseUrl();

/**
 * All data that a device stores for a user. The list is kept here, so that a sign-out needn't load the pages that write
 * the data.
 */
const kept = {
  unsavedWords: { key: 'vorlane.unsavedWords.', expires: true },
  unsentQuestions: { key: 'vorlane.chatDrafts.', expires: true },
  draftFiles: { key: 'vorlane.draftFiles.', expires: true },
  meetingFiles: { key: 'vorlane.chatMeetings.', expires: true },
  voiceprintFlow: { key: 'vorlane.voiceprint-flow.', expires: true },
  voiceprintTarget: { key: 'vorlane.voiceprint-target.', expires: true },
  noteDraft: { key: 'vorlane.ui2.noteDraft.', expires: true, ofTab: true },
  noteAttempts: { key: 'vorlane.noteAttempts.', expires: true, ofTab: true },
  bindingCode: { key: 'vorlane.binding_code.', expires: true, ofTab: true },
  onboardingAnswers: { key: 'vorlane.onboardingAnswers.', expires: true, ofTab: true },
  savedRecording: { key: 'vorlane.savedRecording.' },
  colleagueMoments: { key: 'vorlane.colleagueMoments.' },
  ownRecordings: { key: `vorlane.own-recordings.v1:${service}:` },
  speakerCorrections: { key: 'vorlane.speaker-corrections.v1.' },
  executionMode: { key: 'vorlane.chat.executionMode.', outlastsSignOut: true },
  /** Has one part for each recording, named after the recording's id. */
  recordings: { key: 'vorlane:recording:', outlastsSignOut: true },
  recordingProjects: { key: `vorlane.recording-projects.v1:${service}:`, outlastsSignOut: true },
  projectLinks: { key: `vorlane.recording-project-links.v1:${service}:`, outlastsSignOut: true },
  filedLinks: { key: `vorlane.filed-recordings.v1:${service}:`, outlastsSignOut: true },
  declinedRecordings: { key: 'vorlane.declined-recordings.', outlastsSignOut: true },
  momentsToSumUp: { key: 'vorlane.moments-to-sum-up.', outlastsSignOut: true },
  pendingRedemption: { key: 'vorlane.referral.pending.', outlastsSignOut: true },
  behaviorEvents: { key: 'vorlane.behavior_outbox.1.', outlastsSignOut: true },
  remindersWanted: { key: 'vorlane.schedule-notifications.enabled.', outlastsSignOut: true },
  remindersSeen: { key: 'vorlane.schedule-notifications.seen.', outlastsSignOut: true },
  localMoments: { key: 'vorlane:local-recording:', outlastsSignOut: true },
  stoppedBroadcasts: { key: 'vorlane:conference-broadcast-stop:', outlastsSignOut: true },
  endedBroadcasts: { key: 'vorlane:conference-broadcast-ended:', outlastsSignOut: true },
  shownBroadcast: { key: 'vorlane:conference-shown-broadcast:' },
  unansweredStarts: { key: 'vorlane:conference-broadcast-start:', outlastsSignOut: true },
  transcriptionModes: { key: 'vorlane:conference-transcription-mode:', outlastsSignOut: true },
  translations: { key: 'vorlane:conference-translation:', outlastsSignOut: true },
  noticedAnnouncements: {
    key: `vorlane.announcement-notices.v1:${buildConfig.siteOrigin}:`,
    outlastsSignOut: true,
  },
  closedRuns: { key: 'vorlane.remote-recording-dismissed:', outlastsSignOut: true },
  openedReviews: { key: 'vorlane.speaker-review.auto-opened:', outlastsSignOut: true },
} satisfies Record<string, Kept>;

type OwnName = keyof typeof kept;
type Id = number | string;

interface Which {
  /** The default is the current user. */
  userId?: Id;
  part?: Id;
  /** Whether the data is removed when its tab is closed. */
  inTab?: boolean;
}

const allKept: [OwnName, Kept][] = Object.entries(kept) as [OwnName, Kept][];
const tab = () => window.sessionStorage;

export function ownKey(name: OwnName, userId: Id, part: Id = ''): string {
  const { key } = kept[name];
  return part === '' ? key + userId : key + userId + key.at(-1) + part;
}

/** Returns the beginning that the keys of all parts have in common. */
export const ownPrefix = (name: OwnName, userId: Id): string =>
  ownKey(name, userId) + kept[name].key.at(-1);

/** Returns the names of all parts. */
export function ownParts(name: OwnName, userId: number): string[] {
  const start = ownPrefix(name, userId);
  const keys = userId === impersonatedUserId() ? impersonationKeys(start) : storedKeys(start);
  return keys.map((key) => key.slice(start.length));
}

const nothing: StoredText = { read: () => undefined, write() {}, remove() {} };

/** The texts that this window has written last, by key. Other windows may have changed them since. */
const written = new Map<string, string>();

/** Returns a text that the device stores for one user. Without a user, nothing is stored. */
export function userText(
  name: OwnName,
  { userId = currentUserId(), part, inTab }: Which = {},
): StoredText {
  if (userId === undefined) return nothing;
  const key = ownKey(name, userId, part);
  // During an impersonation, the text must not stay on the administrator's device, so it is removed at the end.
  if (Number(userId) === impersonatedUserId()) return impersonationText(key);
  const { ofTab }: Kept = kept[name];
  if (inTab || (ofTab && hasLastingTabs())) return storedText(key, tab);
  const stored = storedText(key);
  // On phones and tablets, earlier versions stored the data of a tab in the tab.
  const inOwnTab = storedText(key, tab);
  return {
    read: () => stored.read() ?? (ofTab && inOwnTab.read()),
    remove() {
      stored.remove();
      if (ofTab) inOwnTab.remove();
    },
    write(text) {
      written.set(key, text);
      stored.write(text);
    },
  };
}

/** Returns a record that the device stores for one user. If there is none, `parse` returns the default. */
export const userRecord = <Value>(
  name: OwnName,
  parse: (stored: unknown) => Value,
  which?: Which,
) => recordIn(userText(name, which), parse);

export const hasUnsavedWords = (userId: number): boolean =>
  (['unsavedWords', 'unsentQuestions', 'draftFiles'] as const).some(
    (name) => ownParts(name, userId).length > 0,
  ) ||
  // The files of a note are listed only in the storage of the note's tab.
  storedKeys(ownPrefix('draftFiles', userId), tab).length > 0;

/**
 * Removes the data of a user who signs out. "window" removes only data that this window has written. "account" also
 * removes data that outlasts a sign-out.
 */
export function forgetOwnRecords(
  userId: number,
  from: 'device' | 'window' | 'account' = 'device',
): void {
  for (const [name, { key, outlastsSignOut }] of allKept) {
    if (outlastsSignOut && from !== 'account') continue;
    const own = ownKey(name, userId);
    // The keys of user 12 also begin with those of user 1, so compare the separator, too.
    const isOwn = (found: string) => found === own || found.startsWith(own + key.at(-1));
    for (const found of storedKeys(own, tab).filter(isOwn)) storedText(found, tab).remove();
    for (const found of storedKeys(own).filter(isOwn)) {
      const stored = storedText(found);
      if (from !== 'window' || stored.read() === written.get(found)) stored.remove();
    }
  }
}

/** How long the device keeps unsent data of a user who doesn't return, in milliseconds. */
export const longestAbsenceMs = 30 * 24 * 60 * 60 * 1000;

/** For each storage key, when its user was last signed in, in milliseconds since the epoch. */
const seen = storedRecord('vorlane.ownRecordsSeen', (stored) =>
  isRecord(stored) ? (stored as Record<string, number>) : {},
);

/** Removes unsent data of users who haven't returned for a month. */
export function forgetExpiredRecords(): void {
  // Earlier versions stored the questions of all users under this key.
  storedText('vorlane.chat.drafts').remove();
  const known = seen.read();
  const now = Date.now();
  const passing = allKept.filter(([, { expires }]) => expires);
  // Users who are still signed in count as having returned.
  const users = [windowToken.owner(), ...lastingToken.owners()].filter((id) => id !== undefined);
  const wanted = users.flatMap((userId) => passing.map(([name]) => ownPrefix(name, userId)));
  // The prefixes in `wanted` end with a dot, but a key without a part doesn't.
  const isWanted = (key: string) => wanted.some((start) => `${key}.`.startsWith(start));
  const waiting = passing
    .flatMap(([, { key }]) => storedKeys(key))
    .map((key) => [key, isWanted(key) ? now : (known[key] ?? now)] as const);
  const isExpired = ([, since]: (typeof waiting)[number]) => now - since > longestAbsenceMs;
  for (const [key] of waiting.filter(isExpired)) storedText(key).remove();
  seen.write(Object.fromEntries(waiting.filter((each) => !isExpired(each))));
}
