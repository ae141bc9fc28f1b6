const tones: Partial<Record<string, string>> = {
  danger: 'border-danger/40 bg-danger/8 text-danger',
  selected: 'border-accent/40 bg-accent/10 text-accent',
};

/** The colours of a button on glass; any other tone is the quiet one. */
export const glassToneClasses = (tone: string): string =>
  `border transition-colors ${tones[tone] ?? 'border-transparent text-accent hover:bg-raised/60'}`;
