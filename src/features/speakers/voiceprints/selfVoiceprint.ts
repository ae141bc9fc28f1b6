import type { Voiceprint } from '#models/speakers/voiceprint.ts';

/** Returns the user's own voiceprint. */
export const selfVoiceprint = (items: readonly Voiceprint[] | null): Voiceprint | undefined =>
  items?.find(({ status, subject }) => status === 'active' && subject === 'self');

export const hasSelfVoiceprint = (items: readonly Voiceprint[] | null): boolean =>
  selfVoiceprint(items) !== undefined;
