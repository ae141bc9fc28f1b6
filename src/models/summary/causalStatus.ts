import { t } from '#i18n/texts.ts';
import type { ContentItem } from './records.ts';

type CausalStatus = NonNullable<ContentItem['causal_status']>;
type Cause = Pick<ContentItem, 'text' | 'causal_status'>;

/** What the service has written before a cause, in the languages in which it writes. */
const writtenLabels: Partial<Record<CausalStatus, string[]>> = {
  confirmed_cause: ['已确认原因', 'Confirmed cause', '確認済みの原因'],
  hypothesis: ['待验证推测', 'Hypothesis', '未検証の仮説'],
};

export const causeLabel = (status?: CausalStatus) =>
  status === 'confirmed_cause' ? 'summary.fishbone.confirmed' : 'summary.fishbone.hypothesis';

/** The status that the text of a cause begins with, if it does: "[Hypothesis] ". */
export function statusTag({ text, causal_status }: Cause): string {
  const written = (causal_status && writtenLabels[causal_status]) ?? [];
  const tags = [t(causeLabel(causal_status)), ...written].map((label) => `[${label}] `);
  return tags.find((tag) => text.startsWith(tag)) ?? '';
}

/** The text of an item as its reader understands it: a cause has its status in their language. */
export function withStatus(item: Cause): string {
  const tag = statusTag(item);
  return tag ? `[${t(causeLabel(item.causal_status))}] ${item.text.slice(tag.length)}` : item.text;
}
