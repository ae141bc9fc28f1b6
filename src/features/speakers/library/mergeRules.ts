import type { Voiceprint } from '#models/speakers/voiceprint.ts';

/** How many samples a voiceprint can have. */
export const mostSamples = 32;

export type MergeBlock = 'inactive' | 'relation' | 'samples' | 'stale';

/** Which voiceprint goes into which. The user's own always stays. */
export const orderMergePair = (
  one: Voiceprint,
  other: Voiceprint,
): [source: Voiceprint, target: Voiceprint] =>
  one.subject === 'self' ? [other, one] : [one, other];

/** Why two voiceprints cannot become one. */
export function mergeBlockReason(one: Voiceprint, other: Voiceprint): MergeBlock | undefined {
  const [source, target] = orderMergePair(one, other);
  if (source.status !== 'active' || target.status !== 'active') return 'inactive';
  const [sourceLink, targetLink] = [source.linked_relation_id, target.linked_relation_id];
  const isSomebody = target.subject === 'self' || targetLink;
  if (sourceLink && isSomebody && sourceLink !== targetLink) return 'relation';
  if (source.sample_count + target.sample_count > mostSamples) return 'samples';
  return source.content_revision && target.content_revision ? undefined : 'stale';
}

/** Whether samples of somebody else would become the user's. */
export function needsSelfConfirmation(one: Voiceprint, other: Voiceprint): boolean {
  const [source, target] = orderMergePair(one, other);
  return source.subject === 'other' && target.subject === 'self';
}
