import { isRecord } from '#base/isRecord.ts';
import { randomUuid } from '#base/random.ts';
import { userRecord } from '#transport/session/userStorage.ts';

/** The first attempt to save something. */
export interface Attempt {
  occurredAt: string;
  /** The title of the first attempt. Set when the fingerprint doesn't contain the title. */
  title?: string;
  /** Idempotency key. The service recognises a repeated request by this key. */
  key: string;
}

/** When there are more attempts, the oldest is removed. */
const maxAttempts = 5;
/** After this time, the same text counts as a new note. */
const maxAgeMs = 60 * 60 * 1000;

const isRecent = ({ occurredAt }: Attempt): boolean =>
  Date.now() - Date.parse(occurredAt) < maxAgeMs;

const stored = () =>
  userRecord('noteAttempts', (attempts) =>
    isRecord(attempts) ? (attempts as Record<string, Attempt>) : {},
  );

/**
 * Returns the stored attempt to save this content, or a new attempt. A retry sends the same key, so that the service
 * creates only one moment.
 */
export function firstAttempt(fingerprint: string, occurredAt: string, title?: string): Attempt {
  const { read, write } = stored();
  const { [fingerprint]: storedAttempt, ...others } = read();
  const attempt =
    storedAttempt && isRecent(storedAttempt)
      ? storedAttempt
      : { occurredAt, title, key: randomUuid() };
  write(
    Object.fromEntries([...Object.entries(others), [fingerprint, attempt]].slice(-maxAttempts)),
  );
  return attempt;
}

export function forgetAttempt(fingerprint: string): void {
  const { read, write } = stored();
  const { [fingerprint]: _answered, ...others } = read();
  write(others);
}
