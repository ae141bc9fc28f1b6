/*
 * Feeds invented suggestions to the review list, in its normal and compact form, and shows the
 * same quotes on their own. Accepting one only runs a simulated request and then a toast, so the
 * items stay in place.
 */
import { HotwordBatchReview } from '#features/personal/suggestions/HotwordBatchReview.tsx';
import type { Suggestion } from '#features/personal/suggestions/suggestion.ts';
import { SuggestionEvidenceQuotes } from '#features/summary/evidence/SuggestionEvidenceQuotes.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { Specimens } from './Specimens.tsx';
import { demoRetry } from './states/demoRetry.ts';

const evidence = [
  '这次的灰度先放给百分之十的用户，**周三**再看数据。',
  '声纹样本最好在安静的房间里录，离麦克风近一点。',
].map((quote) => ({ source: 'chat' as const, external_id: '', quote }));

/**
 * `slice` gives each word the quote at its own index: the first two get one each, and the last two
 * get an empty list, which covers suggestions without evidence.
 */
const suggestedWords = ['灰度发布', '声纹', 'OKR', '顾一舟'].map((phrase, index): Suggestion => ({
  suggestion_id: `demo-${index}`,
  kind: 'user_hotword',
  hotword: { phrase, sources: ['transcript'] },
  dedupe_key: phrase,
  score: 1,
  mention_count: 3,
  producers: [],
  evidence: evidence.slice(index, index + 1),
  etag: 'demo',
}));

/** Shows hotwords that the service suggests, and the quotes on which the suggestions are based. */
export function SuggestionSpecimens() {
  const showToast = useToast();
  const review = {
    items: suggestedWords,
    busyIds: [],
    // The toast waits for the promise, so a rejected request shows no success message.
    onAccept: () => demoRetry().then(() => showToast('演示操作已完成', 'success')),
  };
  return (
    <Specimens name="HotwordBatchReview, SuggestionEvidenceQuotes" column="20rem">
      <HotwordBatchReview {...review} />
      <HotwordBatchReview {...review} compact />
      <SuggestionEvidenceQuotes evidence={evidence} showLinks={false} />
    </Specimens>
  );
}
