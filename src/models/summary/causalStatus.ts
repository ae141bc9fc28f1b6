import { t } from '#i18n/texts.ts';
import type { ContentItem } from './records.ts';

type CausalStatus = NonNullable<ContentItem['causal_status']>;
type Cause = Pick<ContentItem, 'text' | 'causal_status'>;

/** The labels that the service writes in front of causes, in each language that it supports. */
const writtenLabels: Partial<Record<CausalStatus, string[]>> = {
  confirmed_cause: ['已确认原因', 'Confirmed cause', '確認済みの原因'],
  hypothesis: ['待验证推测', 'Hypothesis', '未検証の仮説'],
};

export const causeLabel = (status?: CausalStatus) =>
  status === 'confirmed_cause' ? 'summary.fishbone.confirmed' : 'summary.fishbone.hypothesis';

/** Returns the label at the beginning of a cause, such as "[Hypothesis] ", or an empty text. */
export function statusTag({ text, causal_status }: Cause): string {
  const written = (causal_status && writtenLabels[causal_status]) ?? [];
  const tags = [t(causeLabel(causal_status)), ...written].map((label) => `[${label}] `);
  return tags.find((tag) => text.startsWith(tag)) ?? '';
}

/** Returns the text of an item. A cause begins with its label in the user's language. */
export const withStatus = (item: Cause): string =>
  item.causal_status
    ? `[${t(causeLabel(item.causal_status))}] ${item.text.slice(statusTag(item).length)}`
    : item.text;
