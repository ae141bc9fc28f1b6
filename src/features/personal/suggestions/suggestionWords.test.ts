import { expect, test } from 'vitest';
import { suggestionTitle } from './suggestionWords.ts';
import { testSuggestion } from './testSuggestion.ts';

/**
 * Builds a voiceprint suggestion with one occurrence. The suggested name is empty by default, so
 * that the speaker id decides the title.
 */
const heard = (speaker_id: string, suggested_display_name = '') =>
  testSuggestion({
    kind: 'voiceprint',
    voiceprint: {
      suggested_display_name,
      speaker_subject: 'other',
      occurrences: [{ moment_id: 1, speaker_id, speaking_ms: 1, segment_count: 1 }],
    },
  });
/**
 * Returns the key followed by the values, so that the expected titles show both, as in
 * "suggestions.voiceprint.systemSpeaker 3".
 */
const translate = (key: string, values = {}) => [key, ...Object.values(values)].join(' ');

test.each([
  [heard('spk_3'), 'suggestions.voiceprint.systemSpeaker 3'],
  [heard('Unknown-12'), 'suggestions.voiceprint.systemSpeaker 12'],
  [heard('Agnes'), 'Agnes'],
  [heard('spk_3', 'Agnes'), 'Agnes'],
  [heard(' '), 'suggestions.voiceprint.unnamed'],
  [
    testSuggestion({ relation_edge: { from_person_name: 'Idris', to_person_name: 'Mara' } }),
    'Idris · Mara',
  ],
  [testSuggestion({ todo: { title: '' } }), ''],
  [testSuggestion({ dedupe_key: 'the key' }), 'the key'],
])('uses the suggested content as the title (%#)', (item, title) => {
  expect(suggestionTitle(item, translate as never)).toBe(title);
});
