import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { byteLength } from '#models/speakers/speakerMentions.ts';
import type { ContentGroup, ContentItem } from '#models/summary/records.ts';

type CausalStatus = NonNullable<ContentItem['causal_status']>;

/** What the service has written before a cause, in the languages in which it writes. */
const writtenLabels: Partial<Record<CausalStatus, string[]>> = {
  confirmed_cause: ['已确认原因', 'Confirmed cause', '確認済みの原因'],
  hypothesis: ['待验证推测', 'Hypothesis', '未検証の仮説'],
};

const isCause = ({ causal_status, text, sources }: ContentItem): boolean =>
  (causal_status === 'confirmed_cause' || causal_status === 'hypothesis') &&
  text.trim() !== '' &&
  sources.length > 0;

/** Whether a group can be drawn as the causes of one problem. */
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

/** The text of a cause without the status that it begins with: the drawing shows that by itself. */
export function withoutStatus(
  { text, causal_status, speaker_text }: ContentItem,
  label: string,
): BranchText {
  const annotation = speaker_text?.text;
  const labels = [label, ...((causal_status && writtenLabels[causal_status]) ?? [])];
  const tag = labels.map((each) => `[${each}] `).find((each) => text.startsWith(each));
  if (!tag) return { text, annotation };
  const stripped = text.slice(tag.length);
  const length = byteLength(tag);
  const isOutside = ({ startOffset }: { startOffset: number }) => startOffset >= length;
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
