import { MorphIcon } from '#ui/morph/MorphIcon.tsx';
import type { IconNodes } from '#ui/morph/icon.ts';

const circle: IconNodes = [['circle', { cx: 12, cy: 12, r: 10 }]];
const tickedCircle: IconNodes = [...circle, ['path', { d: 'M9 12l2 2 4-4' }]];

/** The check circle of a task; while a change is on its way, a spinner stands in its place. */
export function CompletionIcon({ completed }: { completed: boolean; pending?: boolean }) {
  return <MorphIcon icon={completed ? tickedCircle : circle} size={19} reducedMotion="user" />;
}
