/*
 * Checks which groups qualify to be shown as causes, and how the status tag is cut from a cause's
 * text and its speaker annotation.
 */
import { expect, test } from 'vitest';
import { t } from '#i18n/texts.ts';
import type { ContentItem } from '#models/summary/records.ts';
import { isFishboneGroup, withoutStatus } from './fishbone.ts';

const source = { text: 'The fan is loud', speaker: 'Ann' };
const cause = (more: Partial<ContentItem> = {}): ContentItem => ({
  text: 'Dust',
  kind: 'normal',
  causal_status: 'hypothesis',
  sources: [source],
  ...more,
});
const confirmed = cause({ causal_status: 'confirmed_cause' });

// Each rejected case breaks exactly one rule: too few items, too many, no confirmed cause, or a
// cause without sources. A new rule needs its own case, otherwise nothing here would notice its
// loss.
test.each([
  ['a confirmed cause and two hypotheses', [confirmed, cause(), cause()], true],
  ['two causes', [confirmed, cause()], false],
  ['six causes', Array.from({ length: 6 }, () => confirmed), false],
  ['a group of only hypotheses', [cause(), cause(), cause()], false],
  ['a cause without evidence', [confirmed, cause(), cause({ sources: [] })], false],
])('decides whether %s can be shown as causes: case %#', (_, items, draws) => {
  const group = { title: 'Why it is hot', presentation: 'causal_analysis' as const, items };
  expect(isFishboneGroup(group)).toBe(draws);
});

test('removes the status at the beginning of a text, and adjusts the positions of speaker names', () => {
  const text = '[Hypothesis] speaker-1 forgot it';
  const mention = (startOffset: number) => ({ startOffset, length: 9, speakerId: 'speaker-1' });
  const spoken = (startOffset: number) =>
    cause({
      text,
      speaker_text: { text: { text, mentions: [mention(startOffset)], names: {} } },
    });
  // The tag with its space takes up offsets 0 to 12, so a mention at 13 moves to 0. A mention at 5
  // would lie inside the removed part, so the whole annotation is given up.
  const branch = withoutStatus(spoken(13));
  expect(branch.text).toBe('speaker-1 forgot it');
  expect(branch.annotation?.mentions[0]?.startOffset).toBe(0);
  expect(withoutStatus(spoken(5)).annotation).toBeUndefined();
  expect(withoutStatus(cause({ text: `[${t('summary.fishbone.hypothesis')}] Dust` })).text).toBe(
    'Dust',
  );
});
