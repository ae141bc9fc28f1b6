export const springPresets = {
  smooth: { stiffness: 170, damping: 26 },
  snappy: { stiffness: 420, damping: 30 },
  bouncy: { stiffness: 300, damping: 14 },
};

export type SpringOption =
  | keyof typeof springPresets
  | { stiffness?: number | undefined; damping?: number | undefined };

/** The stiffness and damping of a preset or of a partial record; what is missing is snappy. */
export function springParams(option: SpringOption = 'snappy') {
  if (typeof option === 'string') return springPresets[option];
  const { stiffness, damping } = springPresets.snappy;
  return { stiffness: option.stiffness ?? stiffness, damping: option.damping ?? damping };
}
