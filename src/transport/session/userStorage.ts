import { apiBaseUrl, buildConfig } from '#base/buildConfig.ts';
import { isRecord } from '#base/isRecord.ts';
import { hasLastingTabs } from '#hosts/facts.ts';
import { recordIn, storedKeys, storedRecord, storedText, type StoredText } from '#base/stored.ts';
import { impersonatedUserId, currentUserId } from './currentUser.ts';
import { keysWhileActing, whileActing } from './storedImpersonation.ts';
import { lastingToken } from './lastingToken.ts';
import { windowToken } from './windowToken.ts';

interface Kept {
  /** How its keys begin. The id of the user follows, and the name of each part where there are several. */
  key: string;
  /** Its user finds it again at the next sign-in. All else goes with the user. */
  outlastsSignOut?: true;
  /** It goes when nobody has come back for it in a month. */
  expires?: true;
  /** Each tab has its own. Where the system may end a tab before its user does, the device keeps it. */
  ofTab?: true;
}

const service = apiBaseUrl();

/**
 * Everything that a device keeps of one user. Here and not with the pages that write it, for whoever signs out must not
 * have to load them.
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
  /** They have parts named after the ids of the recordings. */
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
  /** Whoever is signed in, unless it says otherwise. */
  userId?: Id;
  part?: Id;
  /** It lasts no longer than its tab. */
  inTab?: boolean;
}

const allKept: [OwnName, Kept][] = Object.entries(kept) as [OwnName, Kept][];
const tab = () => window.sessionStorage;

export function ownKey(name: OwnName, userId: Id, part: Id = ''): string {
  const { key } = kept[name];
  return part === '' ? key + userId : key + userId + key.at(-1) + part;
}

/** How the keys of all parts begin. */
export const ownPrefix = (name: OwnName, userId: Id): string =>
  ownKey(name, userId) + kept[name].key.at(-1);

/** The names of all parts. */
export function ownParts(name: OwnName, userId: number): string[] {
  const start = ownPrefix(name, userId);
  const keys = userId === impersonatedUserId() ? keysWhileActing(start) : storedKeys(start);
  return keys.map((key) => key.slice(start.length));
}

const nothing: StoredText = { read: () => undefined, write() {}, remove() {} };

/** What this window has written last on the device, by its key. Another may have written there since. */
const written = new Map<string, string>();

/** A text that the device keeps of one user. It keeps nothing of nobody. */
export function userText(
  name: OwnName,
  { userId = currentUserId(), part, inTab }: Which = {},
): StoredText {
  if (userId === undefined) return nothing;
  const key = ownKey(name, userId, part);
  // What is written in somebody's name is not for their device, nor for that of the administrator.
  if (Number(userId) === impersonatedUserId()) return whileActing(key);
  const { ofTab }: Kept = kept[name];
  if (inTab || (ofTab && hasLastingTabs())) return storedText(key, tab);
  const stored = storedText(key);
  return {
    ...stored,
    write(text) {
      written.set(key, text);
      stored.write(text);
    },
  };
}

/** A record that the device keeps of one user. `parse` gives the default where there is none. */
export const userRecord = <Value>(
  name: OwnName,
  parse: (stored: unknown) => Value,
  which?: Which,
) => recordIn(userText(name, which), parse);

export const hasUnsavedWords = (userId: number): boolean =>
  (['unsavedWords', 'unsentQuestions', 'draftFiles'] as const).some(
    (name) => ownParts(name, userId).length > 0,
  ) ||
  // The files of a note are only in its tab.
  storedKeys(ownPrefix('draftFiles', userId), tab).length > 0;

/**
 * For a user who signs out, and may leave the device to somebody else. Whose account is gone never comes back for the
 * rest. From the `window` only that goes which it has written itself.
 */
export function forgetOwnRecords(
  userId: number,
  from: 'device' | 'window' | 'account' = 'device',
): void {
  for (const [name, { key, outlastsSignOut }] of allKept) {
    if (outlastsSignOut && from !== 'account') continue;
    const own = ownKey(name, userId);
    // User 1 must not take along what belongs to user 12.
    const isOwn = (found: string) => found === own || found.startsWith(own + key.at(-1));
    for (const found of storedKeys(own, tab).filter(isOwn)) storedText(found, tab).remove();
    for (const found of storedKeys(own).filter(isOwn)) {
      const stored = storedText(found);
      if (from !== 'window' || stored.read() === written.get(found)) stored.remove();
    }
  }
}

/** How long the device keeps what its user has not sent and does not come back for. */
export const longestAbsenceMs = 30 * 24 * 60 * 60 * 1000;

/** Since when nobody has come back for each of them, whoever's it is. */
const seen = storedRecord('vorlane.ownRecordsSeen', (stored) =>
  isRecord(stored) ? (stored as Record<string, number>) : {},
);

/** Nobody has come back for them. */
export function forgetExpiredRecords(): void {
  // Questions once waited under one name for all users.
  storedText('vorlane.chat.drafts').remove();
  const known = seen.read();
  const now = Date.now();
  const passing = allKept.filter(([, { expires }]) => expires);
  // Whoever is still signed in has come back.
  const users = [windowToken.owner(), ...lastingToken.owners()].filter((id) => id !== undefined);
  const wanted = users.flatMap((userId) => passing.map(([name]) => ownPrefix(name, userId)));
  // One without parts ends with the id.
  const isWanted = (key: string) => wanted.some((start) => `${key}.`.startsWith(start));
  const waiting = passing
    .flatMap(([, { key }]) => storedKeys(key))
    .map((key) => [key, isWanted(key) ? now : (known[key] ?? now)] as const);
  const isExpired = ([, since]: (typeof waiting)[number]) => now - since > longestAbsenceMs;
  for (const [key] of waiting.filter(isExpired)) storedText(key).remove();
  seen.write(Object.fromEntries(waiting.filter((each) => !isExpired(each))));
}
