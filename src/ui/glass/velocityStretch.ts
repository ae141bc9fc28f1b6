import { cancelFrame, frame, useMotionValue, type FrameData, type MotionValue } from 'motion/react';
import { useEffect, useEffectEvent } from 'react';

const stretchPerSpeed = 0.03;
const longestStretch = 0.3;
const spring = { stiffness: 260, damping: 11, mass: 0.5 };
/** The longest step in seconds for which the spring is calculated. Slow frames are divided into several steps. */
const longestStep = 1 / 30;

/**
 * Returns how much a moving element is stretched because of its speed. The value is 0 at rest, and while `isWanted`
 * returns false.
 */
export function useVelocityStretch(
  position: MotionValue<number>,
  isWanted: () => boolean,
): MotionValue<number> {
  const stretch = useMotionValue(0);
  const isStretchWanted = useEffectEvent(isWanted);
  useEffect(() => followVelocity(position, () => isStretchWanted(), stretch), [position, stretch]);
  return stretch;
}

interface SpringState {
  value: number;
  speed: number;
}

/** Moves the value as a spring would pull it towards the target during this time. */
function moveSpring(state: SpringState, target: number, seconds: number): void {
  const steps = Math.ceil(seconds / longestStep);
  const step = seconds / steps;
  for (let i = 0; i < steps; i++) {
    const force = (target - state.value) * spring.stiffness - state.speed * spring.damping;
    state.speed += (force / spring.mass) * step;
    state.value += state.speed * step;
  }
}

function followVelocity(
  position: MotionValue<number>,
  isWanted: () => boolean,
  output: MotionValue<number>,
): () => void {
  let last = position.get();
  let speed = 0;
  const stretch: SpringState = { value: 0, speed: 0 };
  let running = false;

  function start() {
    if (running) return;
    running = true;
    frame.update(advance, true);
  }

  function advance({ delta }: FrameData) {
    const seconds = Math.min(delta, 50) / 1000;
    if (seconds === 0) return;
    const now = position.get();
    speed += ((now - last) / seconds - speed) * Math.min(1, 20 * seconds);
    last = now;

    const target = isWanted() ? Math.min(Math.abs(speed) * stretchPerSpeed, longestStretch) : 0;
    moveSpring(stretch, target, seconds);

    const isAtRest =
      target === 0 &&
      Math.abs(stretch.value) < 0.001 &&
      Math.abs(stretch.speed) < 0.01 &&
      Math.abs(speed) < 0.01;
    if (isAtRest) {
      stop();
      output.set(0);
    } else {
      output.set(Math.min(Math.max(stretch.value, -0.3), 0.45));
    }
  }

  function stop() {
    running = false;
    speed = 0;
    stretch.speed = 0;
    cancelFrame(advance);
  }

  const unsubscribe = position.on('change', start);
  return () => {
    unsubscribe();
    stop();
  };
}
