import type {
  ConversationComposition,
  ConversationFunction,
} from '#features/profile/conversationComposition.ts';

/** The CSS class with the colours of each purpose of a conversation. */
export const compositionToneClasses: Record<ConversationFunction, string> = {
  information_organization: 'vl-composition-tone--information',
  exploration: 'vl-composition-tone--exploration',
  decision: 'vl-composition-tone--decision',
  action: 'vl-composition-tone--action',
  relationship_emotion: 'vl-composition-tone--relationship',
};

export type FunctionShare = ConversationComposition['function_shares'][number];

/** Purposes with equal shares are shown in this order. */
const conversationFunctions: ConversationFunction[] = [
  'information_organization',
  'exploration',
  'decision',
  'action',
  'relationship_emotion',
];

/** Returns all purposes, beginning with the largest share. */
export const displayShares = (shares: readonly FunctionShare[]): FunctionShare[] =>
  conversationFunctions
    .map(
      (name) =>
        shares.find((share) => share.function === name) ?? {
          function: name,
          percent: 0,
          duration_ms: 0,
        },
    )
    .toSorted((one, other) => other.percent - one.percent);

export interface CompositionArc extends FunctionShare {
  /** The angle in degrees, clockwise. 0 is on the right. */
  from: number;
  to: number;
}

export const arcRadius = 74;
const strokeWidth = 16;
const gap = 5;
const shortest = 0.2;

const degrees = (length: number) => ((length / arcRadius) * 180) / Math.PI;

/** Each arc is shortened by this angle at both ends, to make room for its round ends and for the gaps. */
const allowance = degrees(strokeWidth / 2) + degrees(gap) / 2;

/** Arranges the shares in a circle, beginning at the top. */
export function layoutCompositionArcs(shares: readonly FunctionShare[]): CompositionArc[] {
  const shown = shares.filter(({ percent }) => percent > 0);
  const total = shown.reduce((sum, { percent }) => sum + percent, 0);
  let angle = -90;
  return shown.map((share) => {
    const start = angle;
    angle += (share.percent / total) * 360;
    const [from, to] = [start + allowance, angle - allowance];
    if (to - from > shortest) return { ...share, from, to };
    const middle = (start + angle) / 2;
    return { ...share, from: middle - shortest / 2, to: middle + shortest / 2 };
  });
}

export const pointOnArc = (angle: number): { x: string; y: string } => ({
  x: (100 + arcRadius * Math.cos((angle * Math.PI) / 180)).toFixed(2),
  y: (100 + arcRadius * Math.sin((angle * Math.PI) / 180)).toFixed(2),
});
