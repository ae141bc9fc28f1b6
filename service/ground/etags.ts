import { Refusal } from './refusal.ts';

const changed = (code: string) => new Refusal(409, code, 'It was changed meanwhile');

/** Refuses a change of something that has changed since the caller read it. */
export function expectEtag(current: { etag: string }, expected: string, code: string) {
  if (current.etag !== expected) throw changed(code);
}

/** Refuses a change of something that counts its changes, and has changed since the caller read it. */
export function expectRevision(current: { revision: bigint }, expected: bigint, code: string) {
  if (current.revision !== expected) throw changed(code);
}

export const nextEtag = ({ etag }: { etag: string }) => String(Number(etag) + 1);
