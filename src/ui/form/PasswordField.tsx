import { useState, type ComponentProps } from 'react';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useTranslation } from '#texts/texts.ts';
import { PasswordEye } from './PasswordEye.tsx';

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
      <input {...attributes} type={shown ? 'text' : 'password'} className={inputClassName} />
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
