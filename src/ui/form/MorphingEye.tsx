import { iconShapes } from '#ui/icons/iconShapes.ts';
import { MorphIcon } from '#ui/morph/MorphIcon.tsx';

export const MorphingEye = ({ crossed }: { crossed: boolean }) => (
  <MorphIcon icon={crossed ? iconShapes.eyeOff : iconShapes.eye} size={16} reducedMotion="user" />
);
