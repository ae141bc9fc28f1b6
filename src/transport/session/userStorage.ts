import { apiBaseUrl, buildConfig } from '#base/buildConfig.ts';
import { recordIn, storedKeys, storedText, type StoredText } from '#base/stored.ts';
import { hasLastingTabs } from '#hosts/facts.ts';
import { windowToken, windowUser } from './refreshTokens.ts';
import { signedOutUsers } from './sessionEnd.ts';
import { accessTokenUserId } from './tokens.ts';

const service = apiBaseUrl();

// The following tables list all data that a device stores for a user, with the beginnings of the keys. The user's id
// follows, and then the name of the part if there are several. The tables are kept here, so that a sign-out needn't load
// the pages that write the data.

/**
 * Drafts that belong to one tab, and are removed at the sign-out. If the system may close tabs by itself, all tabs share
 * them.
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
  unsavedWords: 'vorlane.unsavedWords.',
  meetingFiles: 'vorlane.chatMeetings.',
  voiceprintFlow: 'vorlane.voiceprint-flow.',
  voiceprintTarget: 'vorlane.voiceprint-target.',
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

const removedAtSignOut = { ...tabDrafts, ...untilSignOut };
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
const device = () => window.localStorage;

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

/** Returns a text that the device stores for one user. Without a user, nothing is stored. */
export function userText(
  name: OwnName,
  { userId = accessTokenUserId(), part, inTab }: Which = {},
): StoredText {
  if (userId === undefined) return unstoredText;
  const isInTab = inTab || (name in tabDrafts && hasLastingTabs());
  return storedText(ownKey(name, userId, part), isInTab ? tab : device);
}

/** Returns a record that the device stores for one user. If there is none, `parse` returns the default. */
export const userRecord = <Value>(
  name: OwnName,
  parse: (stored: unknown) => Value,
  which?: Which,
) => recordIn(userText(name, which), parse);

/** Removes the data of a user who signs out, and after an account deletion also what outlasts a sign-out. */
export function deleteOwnRecords(userId: number, isAccountDeleted = false): void {
  for (const key of Object.values(isAccountDeleted ? allKeys : removedAtSignOut)) {
    const own = key + userId;
    // The keys of user 12 also begin with those of user 1, so compare the separator, too.
    const isOwn = (found: string) => found === own || found.startsWith(own + key.at(-1));
    for (const storage of [tab, device])
      for (const found of storedKeys(own, storage).filter(isOwn))
        storedText(found, storage).remove();
  }
}

/**
 * Removes the drafts and the refresh token that this tab still has of users who have signed out. Call this at the start
 * of a page, because the tab may have shown another site during the sign-out.
 */
export function deleteRecordsOfSignedOutUsers(): void {
  for (const userId of signedOutUsers()) {
    deleteOwnRecords(userId);
    if (windowUser.read() === String(userId)) windowToken.remove();
  }
}
