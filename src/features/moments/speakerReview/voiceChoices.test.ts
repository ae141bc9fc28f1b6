import { expect, test } from 'vitest';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { findVoices, voiceChoices } from './voiceChoices.ts';

const voice = (feature_id: string, display_name: string, more: Partial<Voiceprint> = {}) =>
  ({ feature_id, display_name, status: 'active', ...more }) as Voiceprint;

test('lists similar voices first and the others by name, without duplicates', () => {
  const bea = voice('1', 'Bea', { linked_relation_id: 'r1' });
  const known = [
    voice('4', 'Zoe'),
    voice('3', 'Ann'),
    voice('2', 'Ann', { linked_relation_id: 'r2' }),
    bea,
    voice('5', 'Gone', { status: 'deleted' }),
  ];
  const ranked = [{ voiceprint: bea, similarity: 0.834, person_description: '' }];
  const choices = voiceChoices(ranked, known, { r1: 'A neighbour', r2: 'Builds boats' });
  expect(choices.map(({ voiceprint }) => voiceprint.feature_id)).toEqual(['1', '2', '3', '4']);
  expect(choices[0]).toMatchObject({ similarity: 0.834, description: 'A neighbour' });

  const found = (search: string, chosen?: string) =>
    findVoices(choices, search, chosen).map(({ voiceprint }) => voiceprint.feature_id);
  expect(found('ann BUILDS')).toEqual(['2']);
  expect(found('nobody', '4')).toEqual(['4']);
});
