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

const longestStep = 1 / 240;
const fastestStart = 14;

/** Carries the progress of a morph from 0 to 1, and past it where the spring is loose. */
export class MorphSpring {
  progress = 1;
  velocity = 0;
  private stiffness = 250;
  private damping = 24;

  config(stiffness: number, damping: number): void {
    this.stiffness = stiffness;
    this.damping = damping;
  }

  /** Starts over from 0. What an interrupted morph had of speed carries on. */
  start(): void {
    this.progress = 0;
    this.velocity = Math.min(Math.max(this.velocity, -fastestStart), fastestStart);
  }

  settle(): void {
    this.progress = 1;
    this.velocity = 0;
  }

  /** Moves on by some seconds and tells whether the spring is at rest. */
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
