import type { ProfileChatArtifact } from '#features/assistant/chat/records.ts';
import type { NewReviewItem, ReviewContent } from '#features/assistant/reviewPane.ts';

/** An item of the review pane. `seq` increases each time the item is opened, even if it was already open. */
export type ReviewItem = ReviewContent & { id: string; title: string; seq: number };

export type ReviewItemOf<Kind extends ReviewItem['kind']> = Extract<ReviewItem, { kind: Kind }>;

/**
 * Returns the id of an item. All versions of a file or an artifact have the same id, so a newer version replaces the
 * older one.
 */
export function reviewItemId(item: NewReviewItem): string {
  switch (item.kind) {
    case 'artifact':
      return `artifact:${item.artifact.artifact_id}`;
    case 'liveRecording':
      return `liveRecording:${item.recordingKey}`;
    case 'moment':
      return `moment:${item.momentId}`;
    case 'file':
      return `file:${item.source === 'cloud' ? 'cloud:' : ''}${item.projectId ?? ''}:${item.path}`;
    default:
      return `${item.kind}:${item.key}`;
  }
}

export function reviewItemTitle(item: NewReviewItem): string {
  if (item.title) return item.title;
  if (item.kind === 'artifact') return item.artifact.title || item.artifact.name;
  if (item.kind === 'file') return item.path.split('/').at(-1) || item.path;
  return '';
}

/** Returns the newest revision of each artifact that the pane shows in an older revision. */
export function staleReviewArtifacts(
  items: ReviewItem[],
  artifacts: ProfileChatArtifact[],
): ProfileChatArtifact[] {
  const newest = new Map<string, ProfileChatArtifact>();
  for (const artifact of artifacts) {
    const newestKnown = newest.get(artifact.artifact_id);
    if (!newestKnown || artifact.revision > newestKnown.revision)
      newest.set(artifact.artifact_id, artifact);
  }
  return items.flatMap((item) => {
    if (item.kind !== 'artifact') return [];
    const latest = newest.get(item.artifact.artifact_id);
    return latest && latest.revision > item.artifact.revision ? [latest] : [];
  });
}
