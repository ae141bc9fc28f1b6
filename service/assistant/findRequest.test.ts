/*
 * These tests check which sentences findRequest takes as a request for an action. Both tables use
 * the same pattern, and their texts all contain words that it matches, so the result depends on
 * what stands before those words in the same sentence.
 */
import { expect, test } from 'vitest';
import { findRequest } from './findRequest.ts';

/**
 * Has no `g` flag, because findRequest adds one and a RegExp with the same flag twice throws.
 */
const wanted =
  /\b(?:remind me|write (?:a|the) report|make an appointment|(?:create|delete) (?:a|the) to-do)/i;

test.each([
  'Remind me to ask who carries the lathe',
  'Please write a report about the tides.',
  'Can you write a report about the tides?',
  'Could you please make an appointment with the electrician?',
  'Will you remind me to ring Bo?',
  'Do remind me to ring Bo',
  'When the van is back, remind me to ring Bo.',
  'Who carries the lathe? Remind me to ask Bo.',
  'Is the van back?\nIf not, create a to-do for it',
  'Don’t forget: remind me to ring Bo',
])('finds a request for an action in “%s”', (text) => {
  expect(findRequest(text, wanted)).toBeDefined();
});

// If the full stop in "Dr. Ito" ended a sentence, only "Ito " would be judged and "did" would be
// missed.
test.each([
  'Who will write the report?',
  'who can write a report about the tides',
  'Did we make an appointment with the electrician?',
  'And when did we make an appointment with the electrician?',
  'When will Ann write the report?',
  'Will Ann write the report by Friday?',
  'How do I make an appointment?',
  'Do we have to write a report?',
  'Why did you delete the to-do about the van?',
  'Didn’t we make an appointment with the electrician?',
  'By the way, did Dr. Ito write a report?',
  'Can you tell me who will write the report?',
  'Don’t delete the to-do about the van',
  'Thank you. Has anybody been asked to write the report?',
])('finds no request for an action in “%s”', (text) => {
  expect(findRequest(text, wanted)).toBeUndefined();
});
