import { apiBaseUrl, buildConfig } from '#base/buildConfig.ts';
import { isRecord } from '#base/isRecord.ts';
import { hasLastingTabs } from '#hosts/facts.ts';
import { recordIn, storedKeys, storedRecord, storedText, type StoredText } from '#base/stored.ts';
import { lastingToken } from './lastingToken.ts';
import { accessTokenUserId } from './tokens.ts';
import { windowToken } from './windowToken.ts';

const service = apiBaseUrl();

// The following tables list all data that a device stores for a user, with the beginnings of the keys. The user's id
// follows, and then the name of the part if there are several. The tables are kept here, so that a sign-out needn't load
// the pages that write the data.

/** Removed at the sign-out, or if the user doesn't return within a month. */
const drafts = {
  unsavedWords: 'vorlane.unsavedWords.',
  meetingFiles: 'vorlane.chatMeetings.',
  voiceprintFlow: 'vorlane.voiceprint-flow.',
  voiceprintTarget: 'vorlane.voiceprint-target.',
};

/**
 * Drafts that belong to one tab, and are removed as early as other drafts. If the system may close tabs by itself, the
 * device keeps a copy for the next tab.
 */
const tabDrafts = {
  noteDraft: 'vorlane.ui2.noteDraft.',
  noteAttempts: 'vorlane.noteAttempts.',
  unsentQuestions: 'vorlane.chatDrafts.',
  bindingCode: 'vorlane.binding_code.',
  onboardingAnswers: 'vorlane.onboardingAnswers.',
};

/** Removed at the sign-out. */
const untilSignOut = {
  turnsUnderWay: 'vorlane.chatTurns.',
  savedRecording: 'vorlane.savedRecording.',
  colleagueMoments: 'vorlane.colleagueMoments.',
  ownRecordings: `vorlane.own-recordings.v1:${service}:`,
  speakerCorrections: 'vorlane.speaker-corrections.v1.',
  shownBroadcast: 'vorlane:conference-shown-broadcast:',
};

/** Found again at the next sign-in. Removed only with the account. */
const lasting = {
  executionMode: 'vorlane.chat.executionMode.',
  /** Has one part for each recording, named after the recording's id. */
  recordings: 'vorlane:recording:',
  recordingProjects: `vorlane.recording-projects.v1:${service}:`,
  projectLinks: `vorlane.recording-project-links.v1:${service}:`,
  filedLinks: `vorlane.filed-recordings.v1:${service}:`,
  declinedRecordings: 'vorlane.declined-recordings.',
  momentsToSumUp: 'vorlane.moments-to-sum-up.',
  pendingRedemption: 'vorlane.referral.pending.',
  behaviorEvents: 'vorlane.behavior_outbox.1.',
  remindersWanted: 'vorlane.schedule-notifications.enabled.',
  remindersSeen: 'vorlane.schedule-notifications.seen.',
  localMoments: 'vorlane:local-recording:',
  stoppedBroadcasts: 'vorlane:conference-broadcast-stop:',
  endedBroadcasts: 'vorlane:conference-broadcast-ended:',
  transcriptionModes: 'vorlane:conference-transcription-mode:',
  translations: 'vorlane:conference-translation:',
  noticedAnnouncements: `vorlane.announcement-notices.v1:${buildConfig.siteOrigin}:`,
  closedRuns: 'vorlane.remote-recording-dismissed:',
  openedReviews: 'vorlane.speaker-review.auto-opened:',
};

const expiring = { ...drafts, ...tabDrafts };
const removedAtSignOut = { ...expiring, ...untilSignOut };
const allKeys = { ...removedAtSignOut, ...lasting };

type OwnName = keyof typeof allKeys;
type Id = number | string;

interface Which {
  /** The default is the current user. */
  userId?: Id;
  part?: Id;
  /** Whether the data is removed when its tab is closed. */
  inTab?: boolean;
}

const tab = () => window.sessionStorage;

export function ownKey(name: OwnName, userId: Id, part: Id = ''): string {
  const key = allKeys[name];
  return part === '' ? key + userId : key + userId + key.at(-1) + part;
}

/** Returns the beginning that the keys of all parts have in common. */
export const ownPrefix = (name: OwnName, userId: Id): string =>
  ownKey(name, userId) + allKeys[name].at(-1);

/** Returns the names of all parts. */
export function ownParts(name: OwnName, userId: number): string[] {
  const start = ownPrefix(name, userId);
  return storedKeys(start).map((key) => key.slice(start.length));
}

const unstoredText: StoredText = { read: () => undefined, write() {}, remove() {} };

/** The texts that this window has written last, by key. Other windows may have changed them since. */
const lastWrittenTexts = new Map<string, string>();

function textOnDevice(key: string): StoredText {
  const stored = storedText(key);
  return {
    ...stored,
    write(text) {
      lastWrittenTexts.set(key, text);
      stored.write(text);
    },
  };
}

/**
 * Returns a text of this tab, of which the device keeps a copy for the next tab. A tab takes over such a copy only at its
 * first reading, because later copies come from tabs that are still open.
 */
function textOutlivingTab(key: string): StoredText {
  const own = storedText(key, tab);
  const copy = textOnDevice(key);
  return {
    read() {
      const text = own.read() ?? copy.read() ?? '';
      own.write(text);
      return text || undefined;
    },
    write(text) {
      own.write(text);
      copy.write(text);
    },
    remove() {
      if (copy.read() === own.read()) copy.remove();
      own.write('');
    },
  };
}

/** Returns a text that the device stores for one user. Without a user, nothing is stored. */
export function userText(
  name: OwnName,
  { userId = accessTokenUserId(), part, inTab }: Which = {},
): StoredText {
  if (userId === undefined) return unstoredText;
  const key = ownKey(name, userId, part);
  if (inTab) return storedText(key, tab);
  if (!(name in tabDrafts)) return textOnDevice(key);
  return hasLastingTabs() ? storedText(key, tab) : textOutlivingTab(key);
}

/** Returns a record that the device stores for one user. If there is none, `parse` returns the default. */
export const userRecord = <Value>(
  name: OwnName,
  parse: (stored: unknown) => Value,
  which?: Which,
) => recordIn(userText(name, which), parse);

/**
 * Removes the data of a user who signs out. "window" removes only data that this window has written. "account" also
 * removes data that outlasts a sign-out.
 */
export function forgetOwnRecords(
  userId: number,
  from: 'device' | 'window' | 'account' = 'device',
): void {
  for (const key of Object.values(from === 'account' ? allKeys : removedAtSignOut)) {
    const own = key + userId;
    // The keys of user 12 also begin with those of user 1, so compare the separator, too.
    const isOwn = (found: string) => found === own || found.startsWith(own + key.at(-1));
    for (const found of storedKeys(own, tab).filter(isOwn)) storedText(found, tab).remove();
    for (const found of storedKeys(own).filter(isOwn)) {
      const stored = storedText(found);
      if (from !== 'window' || stored.read() === lastWrittenTexts.get(found)) stored.remove();
    }
  }
}

/** How long the device keeps unsent data of a user who doesn't return. */
export const longestAbsenceMs = 30 * 24 * 60 * 60 * 1000;

/** For each storage key, when its user was last signed in, in milliseconds since the epoch. */
const lastSeenTimes = storedRecord('vorlane.ownRecordsSeen', (stored) =>
  isRecord(stored) ? (stored as Record<string, number>) : {},
);

/** Removes unsent data of users who haven't returned for a month. */
export function forgetExpiredRecords(): void {
  // Earlier versions stored the questions of all users under this key.
  storedText('vorlane.chat.drafts').remove();
  const lastSeen = lastSeenTimes.read();
  const stillWaiting: Record<string, number> = {};
  const now = Date.now();
  const keyStarts = Object.values(expiring);
  // Users who are still signed in count as having returned.
  const users = [windowToken.owner(), ...lastingToken.owners()].filter((id) => id !== undefined);
  const prefixes = users.flatMap((userId) => keyStarts.map((key) => key + userId + key.at(-1)));
  // The prefixes end with a dot, but a key without a part doesn't.
  const hasReturned = (key: string) => prefixes.some((prefix) => `${key}.`.startsWith(prefix));
  for (const key of keyStarts.flatMap((start) => storedKeys(start))) {
    const since = hasReturned(key) ? now : (lastSeen[key] ?? now);
    if (now - since > longestAbsenceMs) storedText(key).remove();
    else stillWaiting[key] = since;
  }
  lastSeenTimes.write(stillWaiting);
}
