/*
 * Wraps TextField for names and places a counter such as "3 / 8" above its right edge, hidden from
 * screen readers. The name is never shortened here; the field only reports the problem.
 */
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { TextField, type TextFieldProps } from '#ui/form/TextField.tsx';
import { isDisplayNameTooLong, MAX_DISPLAY_NAME_LENGTH } from './user/displayName.ts';

/**
 * The value is required, because its length is shown in the counter.
 */
interface DisplayNameFieldProps extends TextFieldProps {
  value: string;
}

/** Text field for a user's name, with a counter. Marks a name that is too long as an error. */
export function DisplayNameField({ value, label, error, ...field }: DisplayNameFieldProps) {
  const { t } = useTranslation();
  const max = MAX_DISPLAY_NAME_LENGTH;
  // An error passed by the form takes precedence over this message, which is used only if that
  // error is null or undefined.
  const tooLong = isDisplayNameTooLong(value) ? t('common.userNameTooLong', { max }) : undefined;
  return (
    <div className="relative w-full">
      <TextField
        autoComplete="nickname"
        {...field}
        label={label}
        value={value}
        error={error ?? tooLong}
      />
      <span
        aria-hidden
        className={cn(
          'absolute right-0 text-xs text-faint tabular-nums',
          label ? 'top-0' : 'bottom-full',
        )}
      >
        {value.length} / {max}
      </span>
    </div>
  );
}
