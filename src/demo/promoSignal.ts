import { clamp } from '#base/clamp.ts';

export const promoPhases = ['wave', 'stream', 'grid', 'orbit', 'collapse'] as const;
export type PromoPhase = (typeof promoPhases)[number];

/** The progress at which each phase begins, from the second phase on. */
const phaseStarts = [0.1, 0.375, 0.625, 0.875];
const pulseHalfLifeMs = 320;

export function phaseForProgress(progress: number): PromoPhase {
  if (!Number.isFinite(progress)) return 'wave';
  return promoPhases[phaseStarts.filter((start) => progress >= start).length]!;
}

export const phaseIndex = (phase: PromoPhase): number => Math.max(promoPhases.indexOf(phase), 0);

/** A number from 0 to 1. Values outside this range are limited to it, and NaN is ignored. */
class Share {
  constructor(public value: number) {}

  set(next: number) {
    if (Number.isFinite(next)) this.value = clamp(next, 0, 1);
  }
}

function createPromoSignal() {
  const [progress, intensity] = [new Share(0), new Share(0)];
  const [pointerX, pointerY] = [new Share(0.5), new Share(0.5)];
  let phase: PromoPhase = 'wave';
  let pointerActive = false;
  let lastPulse = { strength: 0, at: 0 };

  /** Returns the current strength of the pulse, from 0 to 1. The strength falls by half every 320 ms. */
  function pulseAt(): number {
    const elapsedMs = performance.now() - lastPulse.at;
    const strength = lastPulse.strength * 0.5 ** (elapsedMs / pulseHalfLifeMs);
    return strength < 0.001 ? 0 : strength;
  }

  return {
    get progress() {
      return progress.value;
    },
    set progress(next) {
      if (!Number.isFinite(next)) return;
      progress.set(next);
      phase = phaseForProgress(progress.value);
    },
    get phase() {
      return phase;
    },
    set phase(next) {
      if (promoPhases.includes(next)) phase = next;
    },
    get intensity() {
      return intensity.value;
    },
    set intensity(next) {
      intensity.set(next);
    },
    pointer: {
      get x() {
        return pointerX.value;
      },
      set x(next) {
        pointerX.set(next);
      },
      get y() {
        return pointerY.value;
      },
      set y(next) {
        pointerY.set(next);
      },
      get active() {
        return pointerActive;
      },
      set active(next) {
        pointerActive = Boolean(next);
      },
    },
    pulse(amount = 1) {
      if (!Number.isFinite(amount)) return;
      const strength = clamp(pulseAt() + clamp(amount, 0, 1), 0, 1);
      lastPulse = { strength, at: performance.now() };
    },
    pulseAt,
  };
}

/** The values that animated backgrounds share: the progress of the animation, and the position of the pointer. */
export const promoSignal = createPromoSignal();
