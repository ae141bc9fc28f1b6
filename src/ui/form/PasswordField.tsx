import { type ComponentProps, lazy, Suspense, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { EyeIcon, EyeOffIcon } from '#ui/icons/icons.ts';

interface PasswordEyeProps {
  crossed: boolean;
}

const PlainEye = ({ crossed }: PasswordEyeProps) =>
  crossed ? <EyeOffIcon size={16} /> : <EyeIcon size={16} />;

/**
 * The animated icon loads later, because it needs more code than the rest of the field. If it can't be loaded, the icon
 * changes without an animation.
 */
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

/** A password field with a button that shows the password. */
export function PasswordField({
  inputClassName = 'vl-input pr-11',
  ...attributes
}: PasswordFieldProps) {
  const { t } = useTranslation();
  const [shown, setShown] = useState(false);
  return (
    <div className="relative w-full">
      <input
        // While the password is shown, phones would treat it as normal text, and capitalize or correct it.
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
