export const springPresets = {
  smooth: { stiffness: 170, damping: 26 },
  snappy: { stiffness: 420, damping: 30 },
  bouncy: { stiffness: 300, damping: 14 },
};

export type SpringOption =
  | keyof typeof springPresets
  | { stiffness?: number | undefined; damping?: number | undefined };

/** Returns the stiffness and damping of a preset or of custom options. Missing options are those of `snappy`. */
export function springParams(option: SpringOption = 'snappy') {
  if (typeof option === 'string') return springPresets[option];
  const { stiffness, damping } = springPresets.snappy;
  return { stiffness: option.stiffness ?? stiffness, damping: option.damping ?? damping };
}

const longestStep = 1 / 240;
const fastestStart = 14;

/**
 * Moves the progress of a morph from 0 to 1. With little damping, the progress also goes beyond 1 before it comes to
 * rest.
 */
export class MorphSpring {
  progress = 1;
  velocity = 0;
  private stiffness = 250;
  private damping = 24;

  config(stiffness: number, damping: number): void {
    this.stiffness = stiffness;
    this.damping = damping;
  }

  /** Starts again at 0. The speed of an interrupted morph is kept, up to a limit. */
  start(): void {
    this.progress = 0;
    this.velocity = Math.min(Math.max(this.velocity, -fastestStart), fastestStart);
  }

  settle(): void {
    this.progress = 1;
    this.velocity = 0;
  }

  /** Advances the spring by a number of seconds. Returns whether the spring is at rest. */
  step(seconds: number): boolean {
    const steps = Math.min(Math.max(Math.ceil(seconds / longestStep), 1), 16);
    const step = seconds / steps;
    for (let i = 0; i < steps; i++) {
      const pull = this.stiffness * (1 - this.progress) - this.damping * this.velocity;
      this.velocity += pull * step;
      this.progress += this.velocity * step;
    }
    return Math.abs(1 - this.progress) < 0.001 && Math.abs(this.velocity) < 0.02;
  }
}
