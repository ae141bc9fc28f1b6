/*
 * Decides whether a group can be drawn as causes, and prepares the text of each cause by cutting
 * off its status tag. The plain text and the speaker annotation are shortened together, or the
 * annotation is dropped, so a mention never points at the wrong characters.
 */
import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { byteLength } from '#models/speakers/speakerMentions.ts';
import { statusTag } from '#models/summary/causalStatus.ts';
import type { ContentGroup, ContentItem } from '#models/summary/records.ts';

const isCause = ({ causal_status, text, sources }: ContentItem): boolean =>
  (causal_status === 'confirmed_cause' || causal_status === 'hypothesis') &&
  text.trim() !== '' &&
  sources.length > 0;

/** Whether a group can be shown as the causes of a problem. */
export const isFishboneGroup = ({ presentation, title, items }: ContentGroup): boolean =>
  presentation === 'causal_analysis' &&
  title.trim() !== '' &&
  items.length >= 3 &&
  items.length <= 5 &&
  items.every(isCause) &&
  items.some(({ causal_status }) => causal_status === 'confirmed_cause');

interface BranchText {
  text: string;
  annotation?: SpeakerMentionIdentity;
}

/** Returns the text of a cause without the status at its beginning, because the status is shown separately. */
export function withoutStatus(item: ContentItem): BranchText {
  const { text, speaker_text } = item;
  const annotation = speaker_text?.text;
  const tag = statusTag(item);
  if (!tag) return { text, annotation };
  const stripped = text.slice(tag.length);
  // Mention offsets count bytes, but `slice` counts UTF-16 units. The two lengths differ as soon
  // as a tag contains a non-ASCII character.
  const length = byteLength(tag);
  const isOutside = ({ startOffset }: { startOffset: number }) => startOffset >= length;
  // Offsets can be shifted only if the annotation begins with the same tag and no mention starts
  // inside it. An annotation without mentions passes and is kept.
  if (!annotation?.text.startsWith(tag) || !annotation.mentions.every(isOutside))
    return { text: stripped };
  const mentions = annotation.mentions.map((mention) => ({
    ...mention,
    startOffset: mention.startOffset - length,
  }));
  return {
    text: stripped,
    annotation: { ...annotation, text: annotation.text.slice(tag.length), mentions },
  };
}
