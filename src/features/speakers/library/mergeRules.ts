import type { Voiceprint } from '#models/speakers/voiceprint.ts';

/** Maximum number of samples in a voiceprint. */
export const mostSamples = 32;

export type MergeBlock = 'inactive' | 'relation' | 'samples' | 'stale';

/** Returns which voiceprint is merged into the other. The user's own voiceprint is always the target. */
export const orderMergePair = (
  one: Voiceprint,
  other: Voiceprint,
): [source: Voiceprint, target: Voiceprint] =>
  one.subject === 'self' ? [other, one] : [one, other];

/** Returns the reason why two voiceprints can't be merged, or undefined if they can. */
export function mergeBlockReason(one: Voiceprint, other: Voiceprint): MergeBlock | undefined {
  const [source, target] = orderMergePair(one, other);
  if (source.status !== 'active' || target.status !== 'active') return 'inactive';
  const [sourceLink, targetLink] = [source.linked_relation_id, target.linked_relation_id];
  const isSomebody = target.subject === 'self' || targetLink;
  if (sourceLink && isSomebody && sourceLink !== targetLink) return 'relation';
  if (source.sample_count + target.sample_count > mostSamples) return 'samples';
  return source.content_revision && target.content_revision ? undefined : 'stale';
}

/** Whether the merge would add another person's samples to the user's own voiceprint. */
export function needsSelfConfirmation(one: Voiceprint, other: Voiceprint): boolean {
  const [source, target] = orderMergePair(one, other);
  return source.subject === 'other' && target.subject === 'self';
}
