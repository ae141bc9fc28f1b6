/*
 * Checks where titleFromSummary ends a title and which characters it keeps.
 */
import { expect, test } from 'vitest';
import { titleFromSummary } from './madeTitles.ts';

// "Dr" has two letters, so its full stop doesn't end the title, but "notes" has five.
test.each([
  ['We meet on 3. April. Bring the plans.', 'We meet on 3. April'],
  ['Version 2.5 is out! At last.', 'Version 2.5 is out!'],
  ['Dr. Chen will send the notes. I will pay.', 'Dr. Chen will send the notes'],
  ['24\\. Dezember: **Gans** bestellen', '24. Dezember: Gans bestellen'],
  ['Liebe Kolleg*innen, liebe Mitarbeiter*innen', 'Liebe Kolleg*innen, liebe Mitarbeiter*innen'],
  ['明日、会議です。資料は後で。', '明日、会議です'],
])('turns %j into the title %j', (text, title) => {
  expect(titleFromSummary(text)).toBe(title);
});
