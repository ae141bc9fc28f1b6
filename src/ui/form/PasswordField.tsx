import { type ComponentProps, lazy, Suspense, useState } from 'react';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useTranslation } from '#i18n/texts.ts';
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

const PasswordEye = (props: PasswordEyeProps) => (
  <Suspense fallback={<PlainEye {...props} />}>
    <MorphingEye {...props} />
  </Suspense>
);

interface PasswordFieldProps extends Omit<ComponentProps<'input'>, 'type' | 'className'> {
  inputClassName?: string;
}

/** A password that the user can look at while typing. */
export function PasswordField({
  inputClassName = 'vl-input pr-11',
  ...attributes
}: PasswordFieldProps) {
  const { t } = useTranslation();
  const [shown, setShown] = useState(false);
  return (
    <div className="relative w-full">
      <input
        // A phone would write a shown one as it writes words.
        autoCapitalize="none"
        autoCorrect="off"
        spellCheck={false}
        {...attributes}
        type={shown ? 'text' : 'password'}
        className={inputClassName}
      />
      <IconButton
        className="vl-reach absolute inset-y-0 right-1 my-auto size-8 text-faint transition-colors hover:text-ink focus-visible:-outline-offset-2"
        aria-label={shown ? t('common.hidePassword') : t('common.showPassword')}
        aria-pressed={shown}
        onClick={() => setShown(!shown)}
      >
        <PasswordEye crossed={shown} />
      </IconButton>
    </div>
  );
}
