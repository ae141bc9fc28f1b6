import { Refusal } from '../ground/refusal.ts';

/** What stands in an address where the name of a conference would: its pages could not be reached. */
const taken = new Set(['guide', 'manage']);

/** Refuses a name that leads elsewhere, or that an address cannot hold. A number would be taken for an id. */
export function expectUsableSlug(slug: string): string {
  const isUsable = /^[a-z0-9]+(-[a-z0-9]+)*$/.test(slug) && !/^\d+$/.test(slug) && !taken.has(slug);
  if (isUsable) return slug;
  throw new Refusal(400, 'CONFERENCE_SLUG_INVALID', `A conference cannot be called “${slug}”`);
}
