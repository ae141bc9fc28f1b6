import type { ConversationFunction } from '#features/profile/conversationComposition.ts';

/** Gives an element the colours of its function. */
export const compositionToneClasses: Record<ConversationFunction, string> = {
  information_organization: 'vl-composition-tone--information',
  exploration: 'vl-composition-tone--exploration',
  decision: 'vl-composition-tone--decision',
  action: 'vl-composition-tone--action',
  relationship_emotion: 'vl-composition-tone--relationship',
};
