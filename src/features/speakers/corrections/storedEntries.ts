/*
 * Keeps a user's unfinished corrections on the device as one JSON record, keyed by idempotency
 * key. Storing drops rejected and completed entries, and reading checks each entry again before
 * the store may use it.
 */
import { isRecord } from '#base/isRecord.ts';
import type {
  SpeakerCorrectionEntries,
  SpeakerCorrectionEntry,
} from '#models/speakers/correctionEntry.ts';
import { buildCorrectMomentSpeakerRequest } from '#models/speakers/corrections.ts';
import { userRecord, userText } from '#transport/session/userStorage.ts';

/**
 * The key must equal the idempotency key in the request, so an entry can't be repeated under a
 * different key.
 */
const isEntry = (key: string, value: unknown): value is SpeakerCorrectionEntry =>
  isRecord(value) &&
  typeof value.run_id === 'string' &&
  isRecord(value.request) &&
  value.request.idempotency_key === key;

/** Returns the user's unfinished corrections from this device. A damaged record counts as empty. */
export function readStoredEntries(userId: string): SpeakerCorrectionEntries {
  const parse = (stored: unknown): SpeakerCorrectionEntries => {
    if (!isRecord(stored)) return {};
    const entries = Object.entries(stored).filter(([key, value]) => isEntry(key, value));
    // The loop below ignores what the builder returns and needs just its exception: a revision
    // such as '12a' makes the whole record count as damaged, while a wrong key merely drops its
    // own entry.
    const validEntries = Object.fromEntries(entries) as SpeakerCorrectionEntries;
    for (const { request } of Object.values(validEntries))
      buildCorrectMomentSpeakerRequest(request);
    return validEntries;
  };
  return userRecord('speakerCorrections', parse, { userId }).read();
}

/**
 * An entry without an operation is open too, because nobody knows yet whether the service received
 * it.
 */
const isOpen = ({ rejected, operation }: SpeakerCorrectionEntry): boolean =>
  !rejected && operation?.status !== 'completed';

/** Stores the unfinished corrections, so that a reload doesn't lose them. Throws if the storage is full. */
export function storeEntries(userId: string, entries: SpeakerCorrectionEntries): void {
  const open = Object.entries(entries).filter(([, entry]) => isOpen(entry));
  const stored = userText('speakerCorrections', { userId });
  const text = JSON.stringify(Object.fromEntries(open));
  stored.write(text);
  // Reading the text back reveals a write that had no effect.
  if (stored.read() !== text) throw new Error('The storage of this device is full');
}

export const forgetStoredEntries = (userId: string): void =>
  userText('speakerCorrections', { userId }).remove();
