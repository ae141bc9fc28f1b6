/*
 * Finds the first active voiceprint that belongs to the user; a list that is still null counts as
 * having none.
 */
import type { Voiceprint } from '#models/speakers/voiceprint.ts';

export const selfVoiceprint = (items: readonly Voiceprint[] | null): Voiceprint | undefined =>
  items?.find(({ status, subject }) => status === 'active' && subject === 'self');

export const hasSelfVoiceprint = (items: readonly Voiceprint[] | null): boolean =>
  selfVoiceprint(items) !== undefined;
