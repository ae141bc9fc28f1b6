import { useTranslation } from '#texts/texts.ts';
import { TextField, type TextFieldProps } from '#ui/form/TextField.tsx';
import { isDisplayNameTooLong, MAX_DISPLAY_NAME_LENGTH } from './session/displayName.ts';

interface DisplayNameFieldProps extends TextFieldProps {
  value: string;
}

/** Takes the name of a user. It counts, and leaves a name that is too long as it was typed. */
export function DisplayNameField({ value, error, ...field }: DisplayNameFieldProps) {
  const { t } = useTranslation();
  const max = MAX_DISPLAY_NAME_LENGTH;
  const isLong = isDisplayNameTooLong(value);
  const said = isLong ? t('common.userNameTooLong', { max }) : error;
  const counted = (
    <span className="flex justify-between gap-3">
      {said}
      <span aria-hidden className="ml-auto tabular-nums">
        {value.length} / {max}
      </span>
    </span>
  );
  return (
    <div className="grid w-full gap-1.5">
      <TextField autoComplete="nickname" {...field} value={value} error={said && counted} />
      {!said && <div className="text-xs text-faint">{counted}</div>}
    </div>
  );
}
