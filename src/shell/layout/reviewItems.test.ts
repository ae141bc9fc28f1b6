/*
 * Checks how review items get their ids and titles, and which open artifacts count as outdated.
 */
import { expect, test } from 'vitest';
import type { ProfileChatArtifact } from '#features/assistant/chat/records.ts';
import type { NewReviewItem } from '#features/assistant/reviewPane.ts';
import { reviewItemId, reviewItemTitle, staleReviewArtifacts } from './reviewItems.ts';

/**
 * The title is empty, so that the title of the item has to come from the name.
 */
const artifact = (artifact_id: string, revision: number) =>
  ({ artifact_id, revision, title: '', name: 'plan.md' }) as ProfileChatArtifact;

// The version "2" is absent from the file's id, so another version would get the same one.
// 'notes/' ends in an empty segment, so its title is the whole path.
test.each<[NewReviewItem, string, string]>([
  [{ kind: 'artifact', artifact: artifact('a', 1), title: '' }, 'artifact:a', 'plan.md'],
  [{ kind: 'moment', momentId: 7, title: 'Stand-up' }, 'moment:7', 'Stand-up'],
  [
    { kind: 'file', source: 'cloud', projectId: 'p', path: 'notes/day.md', versionId: '2' },
    'file:cloud:p:notes/day.md',
    'day.md',
  ],
  [{ kind: 'file', source: 'local', path: 'notes/' }, 'file::notes/', 'notes/'],
])('returns the id and the title of %o', (item, id, title) => {
  expect([reviewItemId(item), reviewItemTitle(item)]).toEqual([id, title]);
});

test('returns the newest revision of each artifact that is open in an older one', () => {
  const shown = (shownArtifact: ProfileChatArtifact) => ({
    kind: 'artifact' as const,
    artifact: shownArtifact,
    id: '',
    title: '',
    seq: 1,
  });
  const items = [shown(artifact('b', 5)), shown(artifact('a', 4))];
  // Revision 5 of "a" must win over 3, while "b" is already shown at 5 and is left out.
  const stale = staleReviewArtifacts(items, [artifact('a', 3), artifact('a', 5), artifact('b', 5)]);
  expect(stale).toEqual([artifact('a', 5)]);
});
