import { Refusal } from './refusal.ts';

/** Refuses a change of something that has changed since the caller read it. */
export function expectEtag(current: { etag: string }, expected: string, code: string) {
  if (current.etag !== expected) throw new Refusal(409, code, 'It was changed meanwhile');
}

export const nextEtag = ({ etag }: { etag: string }) => String(Number(etag) + 1);
