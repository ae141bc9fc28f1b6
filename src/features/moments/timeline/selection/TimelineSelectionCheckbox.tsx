import { useTranslation } from '#i18n/texts.ts';

/** How a row takes part while several are being chosen. */
export interface RowSelection {
  checked: boolean;
  disabled: boolean;
  /** It is being recorded, and must stay. */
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
