import { lazy, Suspense } from 'react';
import { EyeIcon, EyeOffIcon } from '#ui/icons/icons.ts';

interface PasswordEyeProps {
  crossed: boolean;
}

const PlainEye = ({ crossed }: PasswordEyeProps) =>
  crossed ? <EyeOffIcon size={16} /> : <EyeIcon size={16} />;

/** The movement weighs more than the whole field, so it follows later. Without it the icon just changes. */
const MorphingEye = lazy(async () => {
  const loaded = await import('./MorphingEye.tsx').catch(() => undefined);
  return { default: loaded?.MorphingEye ?? PlainEye };
});

export const PasswordEye = (props: PasswordEyeProps) => (
  <Suspense fallback={<PlainEye {...props} />}>
    <MorphingEye {...props} />
  </Suspense>
);
