import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { SearchIcon, XIcon } from '#ui/icons/icons.ts';
import { TextField, type TextFieldProps } from './TextField.tsx';

interface SearchFieldProps extends Omit<TextFieldProps, 'type' | 'label' | 'placeholder'> {
  /** Accessible name of the field. Also its placeholder, if `placeholder` is undefined. */
  label: string;
  placeholder?: string;
  /**
   * Called when the user presses the button that clears the field. The button is shown only if this callback is set.
   */
  onClear?: () => void;
  className?: string;
}

export function SearchField({
  label,
  placeholder = label,
  onClear,
  className,
  ...attributes
}: SearchFieldProps) {
  const { t } = useTranslation();
  return (
    <div className={cn('relative', className)}>
      <SearchIcon
        size={16}
        className="pointer-events-none absolute top-1/2 left-3 -translate-y-1/2 text-faint"
      />
      <TextField
        {...attributes}
        type="search"
        className={cn('pl-9', onClear && 'pr-11 [&::-webkit-search-cancel-button]:hidden')}
        aria-label={label}
        placeholder={placeholder}
      />
      {onClear && (
        <IconButton
          className="vl-reach absolute inset-y-0 right-1 my-auto size-8 text-faint hover:text-ink"
          aria-label={t('common.clear')}
          onClick={onClear}
        >
          <XIcon size={15} />
        </IconButton>
      )}
    </div>
  );
}
