import { useTranslation } from '#i18n/texts.ts';

/** The state of a row while the user is selecting several moments. */
export interface RowSelection {
  checked: boolean;
  disabled: boolean;
  /** Whether the moment is being recorded, so that it must not be deleted. */
  protected?: boolean;
  onToggle: () => void;
}

interface TimelineSelectionCheckboxProps {
  title: string;
  selection: RowSelection;
}

export function TimelineSelectionCheckbox({ title, selection }: TimelineSelectionCheckboxProps) {
  const { t } = useTranslation();
  const { checked, disabled, protected: isProtected, onToggle } = selection;
  return (
    <label
      data-tooltip={isProtected ? t('timelineSelection.recordingProtected') : undefined}
      className="vl-u2-moment__check"
    >
      <input
        type="checkbox"
        className="size-4 accent-accent"
        aria-label={t('timelineSelection.selectRecord', { title })}
        checked={checked}
        disabled={disabled}
        onChange={onToggle}
      />
    </label>
  );
}
